#pragma once
#include "engine/net/NetObject.h"
#include "game/data/abilities/RadarAbilityEffectContainer.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class ParticleSystem;
}

namespace game {

struct ActiveAbility;

// What is seen of a radar. Everybody sees it work, in the colour of its side; who threw it also sees a wave run over the
// ground.
class RadarEffectController final : public BaseGameObject, public NetCalls {
 public:
  void Play(Vec3 center);  // by the client that scans
  void End();              // everywhere, as the radar goes

  void OnFrame() override;
  void OnDisable() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) {
    using T = RadarEffectController;
    field(Names<&T::m_preset, &T::m_abilityPreset, &T::useRadiusFromAbilityPreset, &T::m_mainVfx, &T::m_staticVfxPrefab,
                &T::m_destroyVfxPrefab>);
  }

 private:
  void PlayGeneralEffect(const Caller& caller);
  float Radius() const;
  void ShowWave(float time) const;  // 0 to 1
  void EndWave();

  Ref<RadarAbilityEffectContainer> m_preset;
  Ref<ActiveAbility> m_abilityPreset;
  bool useRadiusFromAbilityPreset = true;
  Ref<ParticleSystem> m_mainVfx;
  Ref<SceneObject> m_staticVfxPrefab, m_destroyVfxPrefab, m_staticVfx;
  double m_waveEnd = 0;  // 0: there is none
};

}  // namespace game
