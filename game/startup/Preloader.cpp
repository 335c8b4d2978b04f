// Loads what the players of a battle carry, as soon as the meta server invites this client to the battle. Also draws
// the pictures of the player's own guns.
#include <array>

#include "engine/assets/Record.h"
#include "engine/render/Texture.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/weapons/WeaponContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Collections.h"
#include "game/foundation/tools/FileUtility.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/session/match/IMatchController.h"
#include "game/session/match/MatchRecords.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

class Preloader final : public BaseGameObject {
 public:
  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&Preloader::m_slot0Texture, &Preloader::m_slot1Texture>); }

 private:
  enum class LoadPriority { High, Normal, Low };
  struct LoadedItem {
    enum class ItemType { Weapon, Ability, Other };
    std::string itemName;
    ItemType itemType;
  };
  struct Slot {
    std::string weapon, skin;
    bool operator==(const Slot&) const = default;
  };
  using enum LoadedItem::ItemType;

  void OnMatchMaker(const BattleMatchMakerCreated& created) { Attach(created.matches); }
  void Attach(Ref<IMatchController> match);
  void OnInviteRequest(const MatchStartData& match);
  void OnMatchNewUser(const MatchNewUser& user);
  bool IsEquipped(const std::string& weapon) const;

  Routine LoadAll();
  void Load(const LoadedItem& item);
  void LoadAbility(const std::string& id);
  void Show(Ref<SceneObject> loaded);
  void ShowCopy(Ref<SceneObject> prefab);

  Slot InSlot(std::size_t index) const;
  void OnPlayerUpdated();
  void Render(const Slot& slot, std::size_t index, Ref<Texture> texture);

  Ref<Texture> m_slot0Texture, m_slot1Texture;
  LazyInjection<IResourceManager> m_resourceManager;
  LazyInjection<IWeaponFactory> m_weaponFactory;
  LazyInjection<IAbilitiesData> m_abilitiesData;
  LazyInjection<IPlayerEquipment> m_equipment;
  Ref<IMatchController> m_match;
  PriorityQueue<LoadPriority, LoadedItem> m_loadQueue;
  bool m_isLoading = false;
  std::array<Slot, 2> m_rendered;  // the weapons whose pictures are drawn already
};

void Preloader::OnStart() {
  Broadcaster::On<BattleMatchMakerCreated>() += {this, &Preloader::OnMatchMaker};
  Broadcaster::On<PlayerUpdatedByServer>() += {this, &Preloader::OnPlayerUpdated};
  Broadcaster::On<MatchNewUser>() += {this, &Preloader::OnMatchNewUser};
  Attach(TheGame::ioc().getClass<IMatchController>());
  if (!m_match) CinderLog::LogError("Match Controller is NULL!");
  StartRoutine(LoadAll());
}

// After a full reset there is a new controller. What was being loaded for the old one's battle never comes, so this
// stops waiting for it.
void Preloader::Attach(Ref<IMatchController> match) {
  if (!match || match == m_match) return;
  m_match = match;
  m_loadQueue = {};
  m_isLoading = false;
  BattleMatchMaker& maker = match->Battle();
  maker.InviteRequest += {this, &Preloader::OnInviteRequest};
  maker.StartRequest += {this, &Preloader::OnInviteRequest};
}

void Preloader::OnInviteRequest(const MatchStartData& match) {
  using enum LoadPriority;
  for (const std::string& weapon : match.CurrentRoomWeapons) {
    m_loadQueue.Enqueue(IsEquipped(weapon) ? High : Low, {weapon, Weapon});
  }
  for (const std::string& ability : match.CurrentAbilities) {
    m_loadQueue.Enqueue(m_equipment->Ability().ServerData == ability ? Normal : Low, {ability, Ability});
  }
}

void Preloader::OnMatchNewUser(const MatchNewUser& user) {
  for (const std::string& weapon : user.CurrentRoomWeapons) m_loadQueue.Enqueue(LoadPriority::Low, {weapon, Weapon});
  for (const std::string& ability : user.CurrentAbilities) m_loadQueue.Enqueue(LoadPriority::Low, {ability, Ability});
}

bool Preloader::IsEquipped(const std::string& weapon) const {
  return std::ranges::any_of(m_equipment->MainWeapons(), [&weapon](const EquippedWeaponData& equipped) {
    return equipped.ServerData.ResourceName() == weapon;
  });
}

// Each thing stands below this object for a frame, so that all that it uses is loaded before the battle.
Routine Preloader::LoadAll() {
  for (;;) {
    co_await nextFrame();
    const std::vector<SceneObject*> shown = Object().Children();
    for (SceneObject* object : shown) object->Destroy();
    const std::optional<LoadedItem> item = m_match ? m_loadQueue.Dequeue() : std::nullopt;
    if (!item) continue;
    Load(*item);
    co_await until([this] { return !m_isLoading; });
    co_await nextFrame();
  }
}

void Preloader::Load(const LoadedItem& item) {
  if (item.itemType == Ability) return LoadAbility(item.itemName);
  m_isLoading = true;
  if (item.itemType == Weapon) {
    m_weaponFactory->GetWeapon(item.itemName, WeaponVisionType::ThirdPerson, OperationPriority::High,
                               {this, &Preloader::Show});
    const auto preset = dynamic_cast<WeaponContainer*>(m_weaponFactory->GetWeaponPreset(item.itemName).Get());
    if (preset && preset->projectileType == ProjectileType::Buckshot) ShowCopy(preset->tracerPrefab);
  } else {
    const Delegate<Ref<SceneObject>> show = By(this, [this](Ref<SceneObject> prefab) {
      m_isLoading = false;
      ShowCopy(prefab);
    });
    m_resourceManager->GetResourceAsync<SceneObject>(item.itemName, show);
  }
}

void Preloader::LoadAbility(const std::string& id) {
  const Ref<ActiveAbility> preset = m_abilitiesData->GetActiveAbilityByPresetId(id);
  if (const auto* held = dynamic_cast<IWeaponPreset*>(preset.Get())) {
    m_loadQueue.Enqueue(LoadPriority::Normal, {held->PrefabName(), Other});
  }
  for (const std::string_view look : {"TPS", "FPS"}) {
    const std::string folder = FileUtility::appendToPath("Abilities/ActiveAbilities/", look);
    m_loadQueue.Enqueue(LoadPriority::Normal, {FileUtility::appendToPath(folder, id), Other});
  }
}

void Preloader::Show(Ref<SceneObject> loaded) {
  m_isLoading = false;
  if (!loaded) return;
  loaded->SetParent(Object());
  loaded->SetActive(true);
}

void Preloader::ShowCopy(Ref<SceneObject> prefab) {
  if (prefab) SceneObject::Copy(*prefab, {.parent = Object()}).SetActive(true);
}

Preloader::Slot Preloader::InSlot(std::size_t index) const {
  const EquippedWeaponData& weapon = m_equipment->MainWeapons()[index];
  return {weapon.ServerData.ResourceName(), weapon.SkinId};
}

void Preloader::OnPlayerUpdated() {
  const std::array textures = {m_slot0Texture, m_slot1Texture};
  for (std::size_t i = 0; i < textures.size(); ++i) {
    if (InSlot(i) != m_rendered[i]) Render(InSlot(i), i, textures[i]);
  }
}

void Preloader::Render(const Slot& slot, std::size_t index, Ref<Texture> texture) {
  m_weaponFactory->GetWeapon(slot.weapon, WeaponVisionType::Shop, OperationPriority::Low,
                             By(this, [this, slot, index, texture](Ref<SceneObject> weapon) {
                               const Ref<IWeaponPreset> preset = m_weaponFactory->GetWeaponPreset(slot.weapon);
                               const auto renderer = FindController<IRenderToTextureManager>();
                               if (!weapon) return;
                               const bool isStillThere = slot == InSlot(index);  // false: the slot has changed
                               if (!preset || !renderer || !isStillThere) return weapon->Destroy();
                               m_rendered[index] = slot;
                               if (preset->SkinContainer())
                                 TryPaintWeaponGameObject(preset->SkinContainer(), *weapon, slot.skin);
                               renderer->RenderImmediateTo(
                                   texture, *weapon,
                                   {.offset = preset->RenderingOffsets().shopOffset, .destroyObject = true});
                             }));
}

const Registered<Preloader> registered;

}  // namespace
}  // namespace game
