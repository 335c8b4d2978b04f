#pragma once
#include <array>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Scene.h"

namespace engine {

struct LightProbe {  // light from all around: nine coefficients each of red, green, blue
  std::array<std::array<float, 9>, 3> c{};
  Color Towards(Vec3 direction) const;
};
struct ProbeSet : Asset {
  std::vector<Vec3> places;
  std::vector<LightProbe> probes;
};
class SceneLight : public Component {  // on a map's root: the light that comes from no lamp
 public:
  Color sky{0.55f, 0.61f, 0.77f}, ground{0.33f, 0.29f, 0.27f};
  Ref<ProbeSet> baked;
  static Ref<SceneLight> Current();  // the one enabled last
  LightProbe At(Vec3 place) const;   // mixed from the four nearest probes; none: from sky and ground
  float Mix(Vec3 place, std::span<const float> values) const;  // one value for each probe, mixed the same way
};
class Light : public Component {  // directional: along its forward axis
 public:
  enum class Type { Directional, Point };
  Type type = Type::Directional;
  Color color;
  float intensity = 1, range = 10;
  bool shadows = false, baked = false;
  LayerMask layers{~0u};
};

}  // namespace engine
