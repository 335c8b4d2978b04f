#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"

namespace engine {

class Texture;

struct ShaderName {  // may be a static constant
  int id;
  ShaderName(std::string_view);
  ShaderName(const char*);
  bool operator==(const ShaderName&) const = default;
};
struct ShaderValue : std::variant<float, Vec4, Mat4, Ref<Texture>, std::vector<Vec4>> {
  using variant::variant;
  ShaderValue(const Color& c);
  ShaderValue(Vec3 v, float w = 0);
  ShaderValue(double);
};
class ShaderValues {
 public:
  void Set(ShaderName, ShaderValue);
  void Remove(ShaderName);
  void Clear();
  template <class T> std::optional<T> Get(ShaderName) const;
};
struct Shaders {  // for everything drawn from now on
  static ShaderValues& Globals();
  static void SetKeyword(std::string_view, bool on);
  static bool HasKeyword(std::string_view);
};
class Material : public Asset {
 public:
  static Material& Create(std::string_view shader);  // the owner destroys it
  std::string shader, renderType;
  int queue = 2000;                            // up to 2500 opaque, above transparent
  bool Has(ShaderName) const;                  // its shader declares it, whatever keywords are on
  void Set(ShaderName, ShaderValue);           // not declared: kept, without effect
  template <class T> T Get(ShaderName) const;  // never set: the shader's default
  void SetKeyword(std::string_view, bool on);
  bool HasKeyword(std::string_view) const;
  void SetPass(std::string_view pass, bool on);
  bool HasPass(std::string_view) const;  // new: all on
};
template <> Material& CopyAsset(const Material&);  // with all its present values

}  // namespace engine
