#pragma once
#include <array>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/LastEnabled.h"

namespace engine {

// The light that comes from all around a place: for red, green and blue nine coefficients, of
// 1, x, y, z, xy, yz, 3z² - 1, xz and x² - y².
struct LightProbe {
  std::array<std::array<float, 9>, 3> c{};
  Color Towards(Vec3 direction) const;
  static LightProbe Between(Color sky, Color ground);
};

// Probes baked for a map, and where they stand.
struct ProbeSet : Asset {
  std::vector<Vec3> places;
  std::vector<LightProbe> probes;
  std::vector<float> coefficients;  // how documents write the probes: 27 for each, red first

  void OnLoad() override;
  static void Fields(auto&& field) { field(Names<&ProbeSet::places, &ProbeSet::coefficients>); }
};

// Stands on a map's root, and gives the ambient light. Its colours are linear.
class SceneLight : public LastEnabled<SceneLight> {
 public:
  static constexpr Color Sky{0.5f, 0.6f, 0.92f}, Ground{0.36f, 0.29f, 0.28f};
  Color sky = Sky, ground = Ground;
  Ref<ProbeSet> baked;

  LightProbe At(Vec3 place) const;  // mixed from the four nearest probes; if there are none, from sky and ground
  float Mix(Vec3 place, std::span<const float> values) const;  // mixes `values`, one for each probe, as At does

  static void Fields(auto&& field) {
    field(Names<&SceneLight::sky, &SceneLight::ground>);
    field(Names<&SceneLight::baked>, Optional);
  }
};

class Light : public Component {
 public:
  enum class Type { Directional, Point };
  Type type = Type::Directional;  // Directional: shines along its forward axis
  Color color;
  float intensity = 1, range = 10;
  bool shadows = false, baked = false;
  LayerMask layers{~0u};

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&& field) {
    field(Names<&Light::type, &Light::color, &Light::intensity, &Light::range, &Light::shadows, &Light::baked,
                &Light::layers>);
  }
};

}  // namespace engine
