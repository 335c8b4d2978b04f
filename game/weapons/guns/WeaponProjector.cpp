#include "engine/net/NetObject.h"
#include "game/player/IPlayerMoveController.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// Throws a thing with each shot, which does the hurting.
class WeaponProjector final : public WeaponController {
 public:
  static void Fields(auto&& field) {
    using T = WeaponProjector;
    WeaponController::Fields(field);
    field(Names<&T::m_throwPower, &T::m_verticalThrowOffset, &T::m_projectilePrefabName>);
  }

 protected:
  bool Shoot(const Ray& look) override;

 private:
  void SpawnProjectile(Vec3 direction) const;

  float m_throwPower = 0, m_verticalThrowOffset = 0;  // metres a second; the second one upwards
  std::string m_projectilePrefabName;
};

bool WeaponProjector::Shoot(const Ray& look) {
  if (!ShootEmulated()) return false;
  SpawnProjectile(GetRayShoot(look).direction);
  Player().View()->Call("OnShowFireEffect", To::Others);
  return false;
}

// Whoever runs throws further.
void WeaponProjector::SpawnProjectile(Vec3 direction) const {
  const auto movement = Player().PlayerMoveController();
  const Vec3 run = movement ? Normalized(movement->MoveDirection()) : Vec3(0), start = TracerPoint();
  const Vec3 velocity = (direction + run / 4.0f) * m_throwPower + Vec3(0, m_verticalThrowOffset, 0);
  const Ref<SceneObject> thrown = NetObject::Create(m_projectilePrefabName, start, LookRotation(velocity));
  if (thrown)
    thrown->Find<NetObject>()->Call("Throw", To::All, start.x, start.y, start.z, velocity.x, velocity.y, velocity.z);
}

const Registered<WeaponProjector> registered;

}  // namespace
}  // namespace game
