#include "engine/render/gpu/Shader.h"

#include <algorithm>
#include <charconv>
#include <regex>
#include <sstream>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PlainText.h"
#include "engine/render/gpu/Program.h"

namespace engine {

namespace {

constexpr std::string_view BrokenText = R"(
#pragma pass CinderForward cull=off
uniform mat4 _ViewProjection, _Model;
#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
void main() { gl_Position = _ViewProjection * _Model * vec4(aPosition, 1); }
#else
layout(location = 0) out vec4 oColor;
void main() { oColor = vec4(1, 0, 1, 1); }
#endif
)";

std::optional<std::string> ReadShader(std::string_view file) { return ReadFile(Folders::Content() / "shaders" / file); }

struct Library {
  std::map<std::string, std::unique_ptr<Shader>, std::less<>> shaders;
  Shader broken{"broken", BrokenText};

  Shader& Find(const std::string& name) {
    std::unique_ptr<Shader>& shader = shaders[name];
    if (shader) return *shader;
    const std::optional<std::string> text = ReadShader(name + ".glsl");
    if (!text) Log::Error("Shader " + name + ".glsl is missing");
    shader = std::make_unique<Shader>(name, text ? std::string_view(*text) : BrokenText);
    return *shader;
  }
};
Global<Library> library;

PassNumber ReadNumber(std::string_view text) {
  if (text == "off") return {0};
  if (text.starts_with('_')) return {0, ShaderName(text)};
  PassNumber number;
  std::from_chars(text.data(), text.data() + text.size(), number.value);
  return number;
}

// Reads "1.5" or "vec4(1, 0.3, 0.1, 1)". A single number fills all four.
Vec4 ReadInitial(const std::string& text) {
  static const std::regex number(R"([-+]?(\d+\.?\d*|\.\d+)(e[-+]?\d+)?)");
  const std::size_t from = text.find('(') == text.npos ? 0 : text.find('(');
  Vec4 value(0);
  int count = 0;
  for (auto i = std::sregex_iterator(text.begin() + from, text.end(), number); i != std::sregex_iterator(); ++i) {
    if (count < 4) value[count++] = std::stof(i->str());
  }
  return count == 1 ? Vec4(value.x) : value;
}

ShaderValue Initial(std::string_view type, int count, const std::string& text) {
  const Vec4 value = ReadInitial(text);
  if (type.starts_with("sampler")) return Ref<Texture>();
  if (type == "mat4") return Mat4(value.x);
  if (count) return std::vector<Vec4>(count);
  if (type == "float") return value.x;
  return value;
}

}  // namespace

Shader& Shader::Find(const std::string& name) { return library->Find(name); }
Shader& Shader::Broken() { return library->broken; }

Shader::Shader(std::string name, std::string_view text) : name(std::move(name)) {
  Read(text, this->name + ".glsl");
  if (m_keywords.size() > 32) Log::Error("Shader " + this->name + ": more than 32 keywords");
}
Shader::~Shader() = default;

void Shader::Read(std::string_view text, const std::string& file) {
  const std::string index = std::to_string(m_files.size());
  m_files.push_back(file);
  m_text += "#line 1 " + index + "\n";
  for (int number = 1; !text.empty(); ++number) {
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (line.starts_with("#include")) {
      const std::string included(line.substr(10, line.rfind('"') - 10));
      const std::optional<std::string> inner = ReadShader(included);
      if (!inner) Log::Error("Shader " + file + ":" + std::to_string(number) + ": " + included + " is missing");
      if (inner && m_files.size() < 16) Read(*inner, included);
      m_text += "#line " + std::to_string(number + 1) + " " + index + "\n";
      continue;
    }
    if (line.starts_with("#pragma")) ReadPragma(line);
    if (line.starts_with("uniform")) ReadProperties(line);
    m_text.append(line.starts_with("#pragma") ? "" : line) += '\n';
  }
}

void Shader::ReadPragma(std::string_view line) {
  const std::vector<std::string> words = WordsIn(line);
  if (words.size() < 3) return;
  if (words[1] == "keywords") m_keywords.assign(words.begin() + 2, words.end());
  if (words[1] != "pass") return;
  ShaderPass& pass = m_passes.emplace_back();
  pass.name = words[2];
  for (std::size_t i = 3; i < words.size(); ++i) {
    const std::size_t equals = words[i].find('=');
    const std::string key = words[i].substr(0, equals), value = words[i].substr(equals + 1);
    bool isKnown = true;
    const auto choose = [&]<class E>(E& choice) {
      const std::optional<E> known = EnumValue<E>(value, true);
      isKnown = known.has_value();
      choice = known.value_or(choice);
    };
    if (key == "blend") {
      pass.source = ReadNumber(value.substr(0, value.find(',')));
      pass.target = ReadNumber(value.substr(value.find(',') + 1));
    } else if (key == "zwrite") {
      pass.depthWrite = ReadNumber(value);
    } else if (key == "ztest") {
      choose(pass.test);
    } else if (key == "cull") {
      choose(pass.cull);
    } else if (key == "color") {
      pass.colorWrite = value != "off";
    } else {
      pass.keyword = int(std::ranges::find(m_keywords, ShaderName(value)) - m_keywords.begin());
      isKnown = key == "if" && pass.keyword < int(m_keywords.size());
    }
    if (!isKnown) Log::Error("Shader " + name + ", pass " + pass.name + ": " + words[i] + " means nothing here");
  }
}

void Shader::ReadProperties(std::string_view line) {
  static const std::regex property(R"((\w+)\s*(\[(\d+)\])?\s*(=\s*([-+.\de]+|\w+\([^)]*\)))?\s*[,;])");
  static const std::regex declaration(R"(uniform\s+(\w+)\s+)");
  const std::string text(line.substr(0, line.find("//")));
  std::smatch type;
  if (!std::regex_search(text, type, declaration)) return;
  for (auto i = std::sregex_iterator(type.suffix().first, text.end(), property); i != std::sregex_iterator(); ++i) {
    const std::smatch& found = *i;
    const int count = found[3].matched ? std::stoi(found[3]) : 0;
    m_properties.push_back(
        {ShaderName(found[1].str()), Initial(type[1].str(), count, found[5]), type[1] == "sampler2DShadow"});
  }
}

const ShaderProperty* Shader::FindProperty(ShaderName name) const {
  const auto found = std::ranges::find(m_properties, name, &ShaderProperty::name);
  return found == m_properties.end() ? nullptr : &*found;
}

int Shader::PassIndex(std::string_view pass) const {
  const auto found = std::ranges::find(m_passes, pass, &ShaderPass::name);
  return found == m_passes.end() ? -1 : int(found - m_passes.begin());
}

const Program* Shader::Compile(int pass, std::uint32_t keywords) {
  std::unique_ptr<Program>& program = m_programs[{pass, keywords}];
  if (program) return program->id ? program.get() : nullptr;
  std::string head = "#version 330 core\n#define PASS_" + m_passes[pass].name + "\n";
  for (std::size_t i = 0; i < m_keywords.size(); ++i) {
    const std::string keyword(m_keywords[i].Text());
    if (keywords >> i & 1) head += "#define " + keyword + " " + keyword + "\n";
  }
  std::string log;
  program =
      std::make_unique<Program>(head + "#define VERTEX\n" + m_text, head + "#define FRAGMENT\n" + m_text, *this, log);
  if (program->id) return program.get();
  Log::Error("Shader " + name + ", pass " + m_passes[pass].name + ":\n" + WithFileNames(log));
  return nullptr;
}

// Puts file names into a compiler's log. Its lines begin with the number that we gave to the file: "0:12(3): error" or
// "0(12) : error".
std::string Shader::WithFileNames(std::string_view log) const {
  static const std::regex place(R"(^(?:ERROR: )?(\d+)[:(](\d+)\)?)");
  std::string text;
  std::istringstream lines{std::string(log)};
  for (std::string line; std::getline(lines, line);) {
    std::smatch found;
    if (std::regex_search(line, found, place) && std::stoul(found[1]) < m_files.size()) {
      line = m_files[std::stoul(found[1])] + ":" + found[2].str() + found.suffix().str();
    }
    text += line + "\n";
  }
  return text;
}

}  // namespace engine
