#pragma once
#include "engine/assets/Record.h"
#include "game/data/weapons/MeleeWeaponContainer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// A knife. Its object is active only during a stab.
class MeleeWeaponController : public BaseGameObject {
 public:
  const MeleeWeaponContainer& Preset() const { return *m_preset; }
  void ActivateAttack(Ref<SceneObject> enemy, SceneObject& camera, bool isHit);
  void DeactivateAttack();  // puts the knife away without raising onEndAttack
  Event<> onEndAttack;

  static void Fields(auto&& field) {
    using T = MeleeWeaponController;
    field("preset1", &T::m_preset);
    field(Names<&T::m_particles>, Optional);
    field(Names<&T::m_perticlesDelay>);
  }

 private:
  Routine Attack(Ref<SceneObject> enemy, Ref<SceneObject> camera, bool isHit);
  void ShowHit(SceneObject& enemy, const SceneObject& camera) const;

  Ref<MeleeWeaponContainer> m_preset;
  Ref<SceneObject> m_particles;    // shown at a hit
  float m_perticlesDelay = 0.15f;  // seconds until the knife hits
};

// The knife in other players' hands, which is only to be looked at.
struct EmptyMeleeWeaponController final : MeleeWeaponController {
  static void Fields(auto&&) {}
};

}  // namespace game
