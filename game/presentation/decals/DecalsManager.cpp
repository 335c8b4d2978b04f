#include <algorithm>
#include <map>
#include <string>

#include "engine/render/Camera.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/decals/DecalController.h"
#include "game/presentation/decals/SceneDecalController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

struct DecalByType {
  WeaponDecalType type = WeaponDecalType::Default;
  Ref<DecalController> hitFx, scorchMark;

  static void Fields(auto&& field) {
    field(Names<&DecalByType::type>);
    field(Names<&DecalByType::hitFx, &DecalByType::scorchMark>, Optional);
  }
};
struct DecalByTypeArray {
  std::vector<DecalByType> decalsByType;

  const DecalByType* Find(WeaponDecalType type) const {
    const auto found = std::ranges::find(decalsByType, type, &DecalByType::type);
    return found == decalsByType.end() ? nullptr : &*found;
  }
};
// Leaves the marks of all shots, one's own and those of others, on whatever they hit near the local player.
class DecalsManager final : public BaseGameObject {
 public:
  void OnCreate() override {
    m_ofEverythingElse = Object().Add<SceneDecalController>();
    IPlayerWeaponController::RemotePlayerShot() += {this, &DecalsManager::OnShot};
    ControllersManager::Instance().GetControllerOrWait<IPlayerWeaponController>({this, &DecalsManager::OnLocalPlayer});
  }

  // One is looked at in each frame: nobody sees what is behind him.
  void OnFrame() override {
    if (m_next >= m_decals.size()) m_next = 0;
    if (m_decals.empty() || !m_camera) return;
    const Ref<DecalController> mark = m_decals[m_next++];
    if (!mark) {
      std::erase(m_decals, mark);  // ended with what it stuck to
    } else if (m_camera->ToScreen(mark->Object().Position()).z < 0) {
      mark->ForceRecycle();
    }
  }

  static void Fields(auto&& field) {
    using T = DecalsManager;
    field(Names<&T::m_weaponDecals, &T::m_poolCount>);
  }

 private:
  static constexpr const char* Default = "default";  // for every weapon without an entry of its own

  void OnLocalPlayer(Ref<IPlayerWeaponController> weapons) {
    weapons->GettedShootInfo += {this, &DecalsManager::OnShot};
    m_player = weapons->PlayerController()->Object();
    m_camera = weapons->PlayerController()->CameraInfo()->mainCamera;
    for (const DecalByType& decals : m_weaponDecals[Default].decalsByType) {
      for (const Ref<DecalController>& prefab : {decals.hitFx, decals.scorchMark})
        if (prefab) ObjectPool::CreatePool(prefab->Object(), m_poolCount);
    }
  }

  void OnShot(const ShootInfo& shot) {
    const float reach = GlobalBattleSettingsContainer::Instance()->decalSettings.maxDistance;
    if (!m_player || !(glm::distance(m_player->Position(), shot.position) < reach)) return;
    IDecalsController& bearer = shot.decalsController ? *shot.decalsController : *m_ofEverythingElse;
    const WeaponDecalType forced = bearer.ForceDecalType();
    const DecalByType* decals = Choose(shot.weapon, forced == WeaponDecalType::None ? shot.decalType : forced);
    if (!decals) return;
    for (const Ref<DecalController>& prefab : {decals->hitFx, decals->scorchMark}) {
      if (!prefab) continue;
      Keep(bearer.CreateDecal(shot.position, shot.direction, shot.hitTransform, prefab->Object(),
                              m_camera->Object().Forward()));
    }
  }

  const DecalByType* Choose(const std::string& weapon, WeaponDecalType type) {
    const auto own = m_weaponDecals.find(weapon);
    const DecalByType* found = own == m_weaponDecals.end() ? nullptr : own->second.Find(type);
    return found ? found : m_weaponDecals[Default].Find(type);
  }

  void Keep(Ref<DecalController> mark) {
    if (!mark || std::ranges::find(m_decals, mark) != m_decals.end()) return;
    mark->OnRecycle.Clear();
    mark->OnRecycle += {this, [this](DecalController& gone) { std::erase(m_decals, Ref(gone)); }};
    m_decals.push_back(mark);
  }

  std::map<std::string, DecalByTypeArray> m_weaponDecals;  // by the weapon's preset
  int m_poolCount = 10;                                    // of each
  Ref<SceneDecalController> m_ofEverythingElse;            // bears the marks of what has no bearer itself
  Ref<SceneObject> m_player;
  Ref<Camera> m_camera;
  std::vector<Ref<DecalController>> m_decals;
  std::size_t m_next = 0;
};

static const Registered<DecalsManager> registered;

}  // namespace game
