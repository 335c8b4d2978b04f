#include <algorithm>

#include "engine/net/NetObject.h"
#include "game/player/IPlayerMoveController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/weapons/PlayerWeaponController.h"
#include "game/weapons/guns/Projectile.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// Throws a projectile with each shot; only the projectile hurts.
class WeaponProjector final : public WeaponController {
 public:
  static void Fields(auto&& field) {
    using T = WeaponProjector;
    WeaponController::Fields(field);
    field(Names<&T::m_throwPower, &T::m_projectilePrefabName, &T::m_animateUncover, &T::m_delay>);
  }

 protected:
  // The projectile flies faster if the player runs forward.
  bool Shoot(const Ray& look) override {
    if (!ShootEmulated()) return false;
    const auto movement = Player().PlayerMoveController();
    const Vec3 run = movement ? Normalized(ProjectOnPlane(movement->MoveDirection(), {0, 1, 0})) : Vec3(0);
    const float speed = m_throwPower * (1 + std::max(glm::dot(run, look.direction), 0.0f) / 4);
    ThrowFrom(*this, m_projectilePrefabName, TracerPoint(), GetRayShoot(look), speed);
    Player().View()->Call<&PlayerWeaponController::OnShowFireEffect>(To::Others);
    if (m_animateUncover) Call(m_delay, [this] { DrawAnother(); });
    return false;
  }

 private:
  void DrawAnother() {
    if (Object().IsActive() && !IsReloading() && Animation()) Animation()->AnimateUncoverLocal();
  }

  float m_throwPower = 0;  // metres a second
  std::string m_projectilePrefabName;
  bool m_animateUncover = true;  // true: after each throw the player draws another projectile
  float m_delay = 0.5f;          // seconds from the throw until the player draws the next one
};

const Registered<WeaponProjector> registered;

}  // namespace
}  // namespace game
