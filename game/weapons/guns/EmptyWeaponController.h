#pragma once
#include "game/weapons/guns/WeaponController.h"

namespace engine {
struct RayHit;
}

namespace game {

// The gun that one sees in others' hands. A bot's shoots too: whom it points at is hit by chance, not by aim.
class EmptyWeaponController : public WeaponController {
 public:
  void Init(IPlayerWeaponController& owner, WeaponSlotType slot, const MainWeaponModel& equipped) override;
  using WeaponController::IsClickFire;
  void IsClickFire() override;

  static void Fields(auto&& field) {
    WeaponController::Fields(field);
    field(Names<&EmptyWeaponController::m_meshTransform>);
  }

 protected:
  bool Cycle(const ShootQuestion& question) override;
  bool Shoot(const Ray& look) override;

 private:
  void FitBody();
  bool IsOfOpponents(const NetObject& dome) const;
  void SendDamage(NetObject& victim, int damage, bool isHead) const;
  bool ShootAt(IGamePlayerController& victim, Vec3 point);

  Ref<SceneObject> m_meshTransform;
};

}  // namespace game
