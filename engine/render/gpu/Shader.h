#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Material.h"

namespace engine {

// A number of a pass: `value`, or if `property` is set, the value of that shader property.
struct PassNumber {
  float value = 0;
  std::optional<ShaderName> property;
};

struct ShaderPass {
  std::string name;
  PassNumber source{1}, target{0}, depthWrite{1};
  enum class Test { LessOrEqual, Always, Greater } test = Test::LessOrEqual;
  enum class Cull { Back, Front, Off } cull = Cull::Back;
  bool colorWrite = true;
  int keyword = -1;  // index of the keyword that must be on to draw the pass; -1: none
};

struct ShaderProperty {
  ShaderName name;
  ShaderValue initial;
  bool isShadowMap = false;
};

struct Program;

// One file of content/shaders: what it declares, and the programs made of it so far. Its text is read without a
// graphics card too, so materials know their properties everywhere.
class Shader {
 public:
  static Shader& Find(const std::string& name);  // missing: an error line, and a shader like Broken()
  static Shader& Broken();                       // draws in magenta, in place of what doesn't compile
  Shader(std::string name, std::string_view text);
  ~Shader();

  const std::string name;
  const std::vector<ShaderName>& Keywords() const { return m_keywords; }
  const std::vector<ShaderPass>& Passes() const { return m_passes; }
  const ShaderProperty* FindProperty(ShaderName) const;
  int PassIndex(std::string_view pass) const;  // -1: it has none of that name

  // `keywords` has one bit for each of Keywords(). Compiled at first use; null: that failed, and the error was logged
  // then.
  const Program* Compile(int pass, std::uint32_t keywords);

 private:
  void Read(std::string_view text, const std::string& file);
  void ReadPragma(std::string_view line);
  void ReadProperties(std::string_view line);
  std::string WithFileNames(std::string_view log) const;

  std::string m_text;
  std::vector<std::string> m_files;
  std::vector<ShaderName> m_keywords;
  std::vector<ShaderPass> m_passes;
  std::vector<ShaderProperty> m_properties;
  std::map<std::pair<int, std::uint32_t>, std::unique_ptr<Program>> m_programs;
};

}  // namespace engine
