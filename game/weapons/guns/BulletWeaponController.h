#pragma once
#include <optional>

#include "game/weapons/guns/WeaponController.h"

namespace engine {
struct RayHit;
}

namespace game {

// A gun whose bullets arrive at once. The shooter's client decides what they hit.
class RayWeaponController : public WeaponController {
 protected:
  struct InfoDamage {  // what one victim gets
    int damage = 0;
    Ref<NetObject> view;
    bool isCritical = false;
  };
  // Follows a bullet: shows its tracer and marks, and returns what it does to an enemy.
  std::optional<InfoDamage> ProcessRay(const Ray& ray);
  void SendDamage(const InfoDamage& info) const;
  void ShootVibrate(bool hasHurt) const;

 private:
  std::optional<InfoDamage> HitEnemy(const RayHit& hit);
  void ShowHit(const RayHit& hit, WeaponDecalType decal, bool isHead = false);
  struct TracerEnd {
    Vec3 point{0}, normal{0};
    Ref<NetObject> target = {};
    WeaponDecalType decal = WeaponDecalType::None;
    bool isHeadShot = false;
  };
  void CreateTracer(const TracerEnd& end);
};

class BulletWeaponController : public RayWeaponController {
 protected:
  bool Shoot(const Ray& look) override;
};

// Fires several bullets at once, which make one hit for each victim.
class BuckshotWeaponController : public RayWeaponController {
 protected:
  bool Shoot(const Ray& look) override;
};

}  // namespace game
