#include <algorithm>
#include <map>
#include <string>

#include "engine/render/Camera.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/decals/DecalController.h"
#include "game/presentation/decals/SceneDecalController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

struct DecalByType {
  WeaponDecalType type = WeaponDecalType::Default;
  Ref<DecalController> hitFx, scorchMark;
  std::string hitFxByName;  // the template's path, in place of hitFx

  static void Fields(auto&& field) {
    field(Names<&DecalByType::type>);
    field(Names<&DecalByType::hitFx, &DecalByType::scorchMark, &DecalByType::hitFxByName>, Optional);
  }
};
struct DecalByTypeArray {
  std::vector<DecalByType> decalsByType;

  const DecalByType* Find(WeaponDecalType type) const {
    const auto found = std::ranges::find(decalsByType, type, &DecalByType::type);
    return found == decalsByType.end() ? nullptr : &*found;
  }
};
struct DecalArray {
  std::vector<std::string> decals;  // paths of templates
};

// Leaves the marks of all players' shots on whatever they hit near the local player.
class DecalsManager final : public BaseGameObject, public IDecalsManager {
 public:
  void OnCreate() override {
    m_remoteDecalsController = Object().Add<RemoteDecalController>();
    ControllersManager::Instance().AddController(this);
    IPlayerWeaponController::RemotePlayerShot() += {this, &DecalsManager::OnShot};
    ControllersManager::Instance().GetControllerOrWait<IPlayerWeaponController>({this, &DecalsManager::OnLocalPlayer});
  }

  // Removes marks that are behind the local player, out of sight. Checks one of them in each frame.
  void OnFrame() override {
    if (m_next >= m_decals.size()) m_next = 0;
    if (m_decals.empty() || !m_camera) return;
    const Ref<DecalController> mark = m_decals[m_next++];
    if (!mark) {
      std::erase(m_decals, mark);  // the mark has ended with the thing that it was on
    } else if (m_camera->ToScreen(mark->Object().Position()).z < 0) {
      mark->ForceRecycle();
    }
  }

  void LoadSpecialDecals(std::string_view groupName) override {
    const auto group = m_decalsPrefab.find(std::string(groupName));
    if (group == m_decalsPrefab.end()) return;
    for (const std::string& name : group->second.decals)
      if (const auto prefab = Template(name)) ObjectPool::CreatePool(*prefab, m_poolCount);
  }

  static void Fields(auto&& field) {
    using T = DecalsManager;
    field(Names<&T::m_decalsPrefab, &T::m_weaponDecals, &T::m_poolCount>);
  }

 private:
  static constexpr const char* Default = "default";  // for every weapon without an entry of its own

  static Ref<SceneObject> Template(const std::string& name) {
    return name.empty() ? nullptr : TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>(name);
  }

  void OnLocalPlayer(Ref<IPlayerWeaponController> weapons) {
    weapons->GettedShootInfo += {this, &DecalsManager::OnShot};
    m_player = weapons->PlayerController()->Object();
    m_camera = weapons->PlayerController()->CameraInfo()->mainCamera;
    LoadSpecialDecals(Default);
  }

  void OnShot(const ShootInfo& shot) {
    const float reach = GlobalBattleSettingsContainer::Instance()->decalSettings.maxDistance;
    if (!m_player || !(glm::distance(m_player->Position(), shot.position) < reach)) return;
    IDecalsController& bearer = shot.decalsController ? *shot.decalsController : *m_remoteDecalsController;
    const WeaponDecalType forced = bearer.ForceDecalType();
    const DecalByType* decals = Choose(shot.weapon, forced == WeaponDecalType::None ? shot.decalType : forced);
    if (!decals) return;
    const Ref<SceneObject> hitFx = decals->hitFx ? Ref(decals->hitFx->Object()) : Template(decals->hitFxByName);
    const Ref<SceneObject> scorchMark = decals->scorchMark ? Ref(decals->scorchMark->Object()) : nullptr;
    for (const Ref<SceneObject>& prefab : {hitFx, scorchMark}) {
      if (!prefab) continue;
      Keep(bearer.CreateDecal(shot.position, shot.direction, shot.hitTransform, *prefab, m_camera->Object().Forward()));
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

  std::map<std::string, DecalArray> m_decalsPrefab;        // marks that LoadSpecialDecals pools, by group name
  std::map<std::string, DecalByTypeArray> m_weaponDecals;  // by the name of the weapon's preset
  int m_poolCount = 10;                                    // how many copies of each mark LoadSpecialDecals makes
  Ref<RemoteDecalController> m_remoteDecalsController;
  Ref<SceneObject> m_player;
  Ref<Camera> m_camera;
  std::vector<Ref<DecalController>> m_decals;
  std::size_t m_next = 0;
};

static const Registered<DecalsManager> registered;

}  // namespace game
