#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"
#include "engine/render/Texture.h"

namespace engine {

struct ShaderName {  // outlives the engine, so it may be a static constant
  int id;
  ShaderName(std::string_view);
  ShaderName(const char* text) : ShaderName(std::string_view(text)) {}
  ShaderName(const std::string& text) : ShaderName(std::string_view(text)) {}
  std::string_view Text() const;
  bool operator==(const ShaderName&) const = default;
};

struct ShaderValue : std::variant<float, Vec4, Mat4, Ref<Texture>, std::vector<Vec4>> {
  using variant::variant;
  ShaderValue(const Color& c) : variant(Vec4(c.r, c.g, c.b, c.a)) {}
  ShaderValue(Vec3 v, float w = 0) : variant(Vec4(v, w)) {}
  ShaderValue(double number) : variant(float(number)) {}
  ShaderValue(int number) : variant(float(number)) {}
};

class ShaderValues {
 public:
  void Set(ShaderName, ShaderValue);  // what isn't finite is refused with an error line
  void Remove(ShaderName);
  void Clear();
  template <class T> std::optional<T> Get(ShaderName) const;

  const ShaderValue* Find(ShaderName) const;
  std::uint64_t Stamp() const { return m_stamp; }  // never the same for two different contents; 0: never set
  void Touch();                                    // changes the stamp
  void Forget(const Texture&);                     // removes every value that is this texture

 private:
  std::vector<std::pair<ShaderName, ShaderValue>> m_values;
  std::uint64_t m_stamp = 0;
};

struct Shaders {  // values and keywords for everything drawn from now on
  static ShaderValues& Globals();
  static void SetKeyword(std::string_view, bool on);
  static bool HasKeyword(std::string_view);
};

class Shader;

class Material : public Asset {
 public:
  static Material& Create(std::string_view shader);  // ends with the engine, unless its owner destroys it before
  std::string shader, renderType;
  int queue = 2000;  // up to 2500 opaque, above transparent

  bool Has(ShaderName) const;                  // whether its shader declares it, whatever keywords are on
  void Set(ShaderName, ShaderValue);           // a value that the shader doesn't declare has no effect
  template <class T> T Get(ShaderName) const;  // never set: the shader's default

  void SetKeyword(std::string_view, bool on);
  bool HasKeyword(std::string_view) const;
  void SetPass(std::string_view pass, bool on);
  bool HasPass(std::string_view) const;  // a new material has all passes on

  const ShaderValues& Values() const { return m_values; }
  void CopyFrom(const Material&);

  struct Variant {
    Shader* shader = nullptr;
    std::uint32_t keywords = 0;  // one bit for each that the shader lists
    std::array<std::uint64_t, 3> stamps{};
  };
  const Variant& VariantFor(const ShaderValues& block) const;
  Shader& ItsShader() const;

 private:
  const ShaderValue* Find(ShaderName) const;

  ShaderValues m_values;
  std::vector<std::string> m_keywords, m_hiddenPasses;
  mutable Variant m_variant;  // the last result of VariantFor: mostly the next one is the same
};
template <> Material& CopyAsset(const Material&);  // with all its present values

// The value if it is of type T; none: it isn't, or there is no value.
template <class T> std::optional<T> HeldBy(const ShaderValue* value) {
  const T* held = value ? std::get_if<T>(value) : nullptr;
  return held ? std::optional(*held) : std::nullopt;
}
template <class T> std::optional<T> ShaderValues::Get(ShaderName name) const { return HeldBy<T>(Find(name)); }
template <class T> T Material::Get(ShaderName name) const { return HeldBy<T>(Find(name)).value_or(T()); }
template <> inline Color Material::Get(ShaderName name) const {
  const Vec4 v = Get<Vec4>(name);
  return {v.x, v.y, v.z, v.w};
}

}  // namespace engine
