#include "engine/render/Renderer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/presentation/decals/DecalController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

// Splashes where a shot of the local player goes into the water. Stands beside the renderer of the water's surface.
class WaterPlane final : public BaseGameObject {
 public:
  void OnStart() override {
    constexpr int AtOnce = 20;
    ObjectPool::CreatePool(m_waterDecalPrefab->Object(), AtOnce);
    ControllersManager::Instance().GetControllerOrWait<IPlayerWeaponController>(
        By(this, [this](Ref<IPlayerWeaponController> weapons) {
          m_weaponController = weapons;
          weapons->GettedShootInfo += {this, &WaterPlane::OnShot};
        }));
  }
  static void Fields(auto&& field) { field(Names<&WaterPlane::m_waterDecalPrefab>); }

 private:
  void OnShot(const ShootInfo& shot) {
    const Ref<IWeaponController> weapon = m_weaponController->CurrentWeapon();
    if (!weapon) return;
    const Vec3 muzzle = weapon->TracerPoint();
    const float level = Object().Position().y;
    if (muzzle.y <= level || shot.position.y > level) return;
    const Vec3 splash = Lerp(shot.position, muzzle, InverseLerp(shot.position.y, muzzle.y, level));
    const Bounds area = Object().Find<Renderer>()->WorldBounds();
    if (splash.x < area.min.x || splash.x > area.max.x || splash.z < area.min.z || splash.z > area.max.z) return;
    DecalController::Show(m_waterDecalPrefab->Object(), splash, {.direction = {0, 1, 0}}, Vec3(0));
  }

  Ref<DecalController> m_waterDecalPrefab;
  Ref<IPlayerWeaponController> m_weaponController;
};

static const Registered<WaterPlane> registered;

}  // namespace game
