#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class ParticleSystem;
class Renderer;
}  // namespace engine

namespace game {

// An effect that looks different near the ground and high above it.
class VFXProvider final : public BaseGameObject {
 public:
  void Play();
  void Stop();
  void SetMinDistance(float metres) { m_minDistance = metres; }  // up to this distance the ground is near

  static void Fields(auto&& field) {
    using T = VFXProvider;
    field(Names<&T::m_vfx, &T::m_below, &T::m_above, &T::m_ground, &T::m_minDistance, &T::m_vfxRenderer>);
  }

 private:
  template <class Value> struct MaterialData {
    std::string _name;
    Value _value{};
    static void Fields(auto&& field) { field(Names<&MaterialData::_name, &MaterialData::_value>); }
  };
  struct VFXGroundDistanceData {
    std::vector<Ref<SceneObject>> _parts;  // objects that only this look shows
    std::vector<MaterialData<float>> _floatData;
    std::vector<MaterialData<Color>> _colorData;
  };
  void Choose(const VFXGroundDistanceData& chosen, const VFXGroundDistanceData& other) const;

  Ref<ParticleSystem> m_vfx;
  VFXGroundDistanceData m_below, m_above;
  LayerMask m_ground;
  float m_minDistance = 0;
  Ref<Renderer> m_vfxRenderer;
};

}  // namespace game
