#include "engine/render/Material.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/render/gpu/Shader.h"

namespace engine {

namespace {

struct NameTable {
  std::map<std::string, int, std::less<>> ids;
  std::vector<std::string_view> texts;
};
NameTable& NameIds() {  // outlives every engine, since static ShaderNames keep their ids
  static NameTable table;
  return table;
}

std::uint64_t NextStamp() {
  static std::uint64_t last = 0;
  return ++last;
}

bool IsFinite(const ShaderValue& value) {
  const auto finite = [](const float* from, std::size_t count) {
    return std::all_of(from, from + count, [](float f) { return std::isfinite(f); });
  };
  if (const auto* number = std::get_if<float>(&value)) return finite(number, 1);
  if (const auto* vector = std::get_if<Vec4>(&value)) return finite(&vector->x, 4);
  if (const auto* matrix = std::get_if<Mat4>(&value)) return finite(&(*matrix)[0][0], 16);
  const auto* list = std::get_if<std::vector<Vec4>>(&value);
  return !list || list->empty() || finite(&list->front().x, 4 * list->size());
}

bool Contains(const std::vector<std::string>& list, std::string_view word) {
  return std::ranges::find(list, word) != list.end();
}

// Puts the word into the list or takes it out. True: that changed the list.
bool Switch(std::vector<std::string>& list, std::string_view word, bool on) {
  if (Contains(list, word) == on) return false;
  if (on) {
    list.emplace_back(word);
  } else {
    std::erase(list, word);
  }
  return true;
}

// Whether the value of a property switches on the keyword of the same name: a number above 0 does, and a texture.
bool HoldsSomething(const ShaderValue* value) {
  if (!value) return false;
  if (const auto* number = std::get_if<float>(value)) return *number > 0;
  const auto* texture = std::get_if<Ref<Texture>>(value);
  return texture && *texture;
}

struct GlobalShading {
  ShaderValues values;
  std::vector<std::string> keywords;
};
Global<GlobalShading> shading;

// A material as a document writes it.
struct MaterialDocument : Material {
  std::map<std::string, Color> colors;
  std::map<std::string, float> floats;
  std::map<std::string, Vec4> vectors;
  std::map<std::string, Ref<Texture>> textures;
  std::vector<std::string> keywords, hiddenPasses;

  static void Fields(auto&& field) {
    field(Names<&MaterialDocument::shader, &MaterialDocument::renderType, &MaterialDocument::queue,
                &MaterialDocument::colors, &MaterialDocument::floats, &MaterialDocument::vectors,
                &MaterialDocument::textures, &MaterialDocument::keywords, &MaterialDocument::hiddenPasses>);
  }

  void OnLoad() override {
    const auto take = [this](const auto& values) {
      for (const auto& [key, value] : values) Set(std::string_view(key), value);
    };
    take(colors);
    take(floats);
    take(vectors);
    take(textures);
    for (const std::string& keyword : keywords) SetKeyword(keyword, true);
    for (const std::string& pass : hiddenPasses) SetPass(pass, false);
  }
};
const Registered<MaterialDocument> registered("Material");

}  // namespace

ShaderName::ShaderName(std::string_view text) {
  NameTable& names = NameIds();
  const auto [entry, isNew] = names.ids.try_emplace(std::string(text), int(names.texts.size()));
  if (isNew) names.texts.push_back(entry->first);
  id = entry->second;
}

std::string_view ShaderName::Text() const { return NameIds().texts[id]; }

const ShaderValue* ShaderValues::Find(ShaderName name) const {
  for (const auto& [key, value] : m_values) {
    if (key == name) return &value;
  }
  return nullptr;
}

void ShaderValues::Set(ShaderName name, ShaderValue value) {
  if (!IsFinite(value)) return Log::Error("Shader value " + std::string(name.Text()) + " isn't finite");
  const auto found = std::ranges::find(m_values, name, [](const auto& entry) { return entry.first; });
  if (found == m_values.end()) {
    m_values.emplace_back(name, std::move(value));
  } else if (found->second == value) {
    return;
  } else {
    found->second = std::move(value);
  }
  Touch();
}

void ShaderValues::Remove(ShaderName name) {
  if (std::erase_if(m_values, [&](const auto& entry) { return entry.first == name; })) Touch();
}

void ShaderValues::Clear() { *this = {}; }

void ShaderValues::Touch() { m_stamp = NextStamp(); }

void ShaderValues::Forget(const Texture& texture) {
  const auto isTexture = [&](const auto& entry) {
    const auto* held = std::get_if<Ref<Texture>>(&entry.second);
    return held && held->Get() == &texture;
  };
  if (std::erase_if(m_values, isTexture)) Touch();
}

ShaderValues& Shaders::Globals() { return shading->values; }

void Shaders::SetKeyword(std::string_view keyword, bool on) {
  if (Switch(shading->keywords, keyword, on)) shading->values.Touch();
}

bool Shaders::HasKeyword(std::string_view keyword) { return Contains(shading->keywords, keyword); }

Material& Material::Create(std::string_view shader) {
  auto& material = MakeAsset<Material>();
  material.shader = shader;
  return material;
}

bool Material::Has(ShaderName name) const { return ItsShader().FindProperty(name); }

void Material::Set(ShaderName name, ShaderValue value) { m_values.Set(name, std::move(value)); }

const ShaderValue* Material::Find(ShaderName name) const {
  if (const ShaderValue* set = m_values.Find(name)) return set;
  const ShaderProperty* property = ItsShader().FindProperty(name);
  return property ? &property->initial : nullptr;
}

void Material::SetKeyword(std::string_view keyword, bool on) {
  if (Switch(m_keywords, keyword, on)) m_values.Touch();
}
bool Material::HasKeyword(std::string_view keyword) const { return Contains(m_keywords, keyword); }

void Material::SetPass(std::string_view pass, bool on) { Switch(m_hiddenPasses, pass, !on); }
bool Material::HasPass(std::string_view pass) const { return !Contains(m_hiddenPasses, pass); }

Shader& Material::ItsShader() const {
  if (!m_variant.shader || m_variant.shader->name != shader) m_variant = {&Shader::Find(shader)};
  return *m_variant.shader;
}

const Material::Variant& Material::VariantFor(const ShaderValues& block) const {
  const std::array stamps{block.Stamp(), m_values.Stamp(), Shaders::Globals().Stamp()};
  const std::vector<ShaderName>& keywords = ItsShader().Keywords();
  if (m_variant.stamps == stamps) return m_variant;
  m_variant = {m_variant.shader, 0, stamps};
  for (std::size_t i = 0; i < keywords.size(); ++i) {
    const ShaderValue* value = block.Find(keywords[i]);
    if (!value) value = m_values.Find(keywords[i]);
    if (!value) value = Shaders::Globals().Find(keywords[i]);
    const bool on = HasKeyword(keywords[i].Text()) || Shaders::HasKeyword(keywords[i].Text()) || HoldsSomething(value);
    m_variant.keywords |= std::uint32_t(on) << i;
  }
  return m_variant;
}

void Material::CopyFrom(const Material& other) {
  name = other.name;
  shader = other.shader;
  renderType = other.renderType;
  queue = other.queue;
  m_values = other.m_values;
  m_keywords = other.m_keywords;
  m_hiddenPasses = other.m_hiddenPasses;
}

template <> Material& CopyAsset(const Material& original) {
  Material& copy = Material::Create(original.shader);
  copy.CopyFrom(original);
  copy.name += "(Clone)";
  return copy;
}

}  // namespace engine
