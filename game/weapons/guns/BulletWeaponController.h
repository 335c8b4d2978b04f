#pragma once
#include <optional>

#include "game/weapons/guns/WeaponController.h"

namespace engine {
struct RayHit;
}

namespace game {

// A gun whose bullets arrive at once. What they meet is decided here, on the shooter's client.
class RayWeaponController : public WeaponController {
 protected:
  struct InfoDamage {  // to one victim
    int damage = 0;
    Ref<NetObject> view;
    bool isCritical = false;
  };
  // Follows a bullet: tracer, marks, and what it does to an enemy.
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

// Several at once, and one hit for each victim.
class BuckshotWeaponController : public RayWeaponController {
 protected:
  bool Shoot(const Ray& look) override;
};

}  // namespace game
