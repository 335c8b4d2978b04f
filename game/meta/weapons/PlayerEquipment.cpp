#include <algorithm>

#include "engine/assets/Json.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Request.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IPlayerEquipment.h"

namespace game {
namespace {

class PlayerEquipment final : public Tracked, public IPlayerEquipment {
 public:
  PlayerEquipment(Ref<IGameModel> gameModel, Ref<IWeaponServerConfigs> configs, Ref<IBoughtWeaponStorage> bought)
      : m_player(gameModel->Player()), m_configs(configs), m_bought(bought) {
    m_player.OnWeaponUpdated += {this, &PlayerEquipment::OnWeaponReplaced};
    m_player.OnActiveAbilityChanged += {this, &PlayerEquipment::OnAbilityChanged};
    OnWeaponReplaced(0, m_player.PrimaryWeapon());
    OnWeaponReplaced(1, m_player.SecondaryWeapon());
    OnAbilityChanged(m_player.ActiveAbility());
  }

  const std::array<EquippedWeaponData, 2>& MainWeapons() const override { return m_mainWeapons; }
  const EquippedAbilityData& Ability() const override { return m_ability; }

  bool IsMainWeaponEquipped(int weaponId) const override { return WeaponByRemoteId(weaponId) != nullptr; }
  bool CanEquipWeapon(int weaponId) const override {
    const ServerWeaponContainer* weapon = m_configs->Find(weaponId);
    return weapon && CanEquipWeapon(*weapon);
  }
  bool CanEquipWeapon(const ServerWeaponContainer& weapon) const override {
    return weapon.Type() != EnumName(WeaponType::Melee) && m_bought->TryGet(weapon.Id()) &&
           !IsMainWeaponEquipped(weapon.Id());
  }

  bool TryEquipMainWeapon(int slot, int weaponId, std::array<int, 3> abilities, Result result) override;
  void TrySwapWeapons(Result refused) override;
  void TryEquipAbility(std::string_view abilityId) override {
    ClientServerController::Request().Player_Update(ClientServerCommands::player_set_ability, abilityId);
  }

  const EquippedWeaponData* WeaponByRemoteId(int weaponId) const override {
    return FindBy(m_mainWeapons, weaponId, [](const auto& weapon) { return weapon.ServerData.Id(); });
  }
  std::vector<MainWeaponModel> MainWeaponModels() const override {
    return {m_mainWeapons[0].ToPhotonData(), m_mainWeapons[1].ToPhotonData()};
  }

 private:
  struct Wish {
    int slot, weaponId;
    Result result;
  };

  void OnWeaponReplaced(int slot, const PlayerWeapon& weapon);
  void OnAbilityChanged(const std::string& id) {
    m_ability.ServerData = id.empty() ? IAbilitiesData::DEFAULT_ACTIVE_ABILITY : id;
    AbilityUpdated.Raise();
  }
  void AnswerWishes(int slot);

  PlayerState& m_player;
  Ref<IWeaponServerConfigs> m_configs;
  Ref<IBoughtWeaponStorage> m_bought;
  std::array<EquippedWeaponData, 2> m_mainWeapons;
  EquippedAbilityData m_ability;
  std::vector<Wish> m_wishes;  // changes that the server was asked for
};

void PlayerEquipment::OnWeaponReplaced(int slot, const PlayerWeapon& weapon) {
  EquippedWeaponData& equipped = m_mainWeapons.at(static_cast<std::size_t>(slot));
  const int idBefore = equipped.ServerData.Id();
  equipped.ServerData.ApplyConfig(weapon.RemoteConfig);
  equipped.Exp = weapon.Exp;
  equipped.SkinId = weapon.SkinId;
  equipped.Slot = slot;
  equipped.Abilities = {weapon.Ability0, weapon.Ability1, weapon.Ability2};
  if (equipped.ServerData.Id() == idBefore) return;
  WeaponUpdated.Raise(slot);
  AnswerWishes(slot);
}

bool PlayerEquipment::TryEquipMainWeapon(int slot, int weaponId, std::array<int, 3> abilities, Result result) {
  if (!CanEquipWeapon(weaponId)) {
    CinderLog::LogError("Same weapon with id {0} already selected", weaponId);
    result(false);
    return false;
  }
  const std::string owned = WeaponSkinContainer::GetCurrentWeaponSkin(m_player.WeaponList(), weaponId);
  const std::string_view skin = owned.empty() ? WeaponSkinContainer::DefaultSkinId : owned;
  const Json wish = {{"s", slot},          {"i", weaponId},      {"sk", skin},
                     {"m0", abilities[0]}, {"m1", abilities[1]}, {"m2", abilities[2]}};
  m_wishes.push_back({slot, weaponId, std::move(result)});
  ClientServerController::Request().Command(ClientServerCommands::player_set_weapon, wish.dump());
  return true;
}

void PlayerEquipment::AnswerWishes(int slot) {
  const auto others = std::ranges::stable_partition(m_wishes, [slot](const Wish& wish) { return wish.slot != slot; });
  const std::vector<Wish> answered(others.begin(), others.end());
  m_wishes.erase(others.begin(), others.end());
  const int weaponId = m_mainWeapons.at(static_cast<std::size_t>(slot)).ServerData.Id();
  for (const Wish& wish : answered) wish.result(wish.weaponId == weaponId);
}

void PlayerEquipment::TrySwapWeapons(Result refused) {
  const int first = m_mainWeapons[0].ServerData.Id(), second = m_mainWeapons[1].ServerData.Id();
  if (first == 0 || second == 0) {
    CinderLog::LogError("Unable to swap weapons, data in not assigned");
    return refused(false);
  }
  const Json wish = {{"w0", second}, {"w1", first}};
  ClientServerController::Request().Command(ClientServerCommands::player_swap_weapon, wish.dump());
}

}  // namespace

MainWeaponModel EquippedWeaponData::ToPhotonData() const {
  const WeaponList& owned = Profile().WeaponList();
  MainWeaponModel model;
  model.ServerContainer = ServerData;
  model.SkinId = WeaponSkinContainer::GetCurrentWeaponSkin(owned, ServerData.Id());
  model.Abilities = Abilities;
  return model;
}

void PlayerEquipmentInit(IIoC& services) {
  services.Register<IPlayerEquipment, PlayerEquipment, IGameModel, IWeaponServerConfigs, IBoughtWeaponStorage>();
}

}  // namespace game
