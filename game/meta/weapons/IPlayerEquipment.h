#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "game/foundation/TheGame.h"
#include "game/meta/EquippedObjects.h"

namespace game {

struct EquippedWeaponData {
  ServerWeaponContainer ServerData;
  int Exp = 0;
  std::string SkinId;
  int Slot = 0;  // 0 or 1
  std::array<int, 3> Abilities{};
  MainWeaponModel ToPhotonData() const;
};
struct EquippedAbilityData {
  std::string ServerData;  // preset id
  AbilityModel ToPhotonData() const { return AbilityModel(ServerData); }
};

// What the player takes into the next battle. A change is asked of the server and comes back as an event.
struct IPlayerEquipment {
  using Result = Delegate<bool>;
  virtual ~IPlayerEquipment() = default;
  virtual const std::array<EquippedWeaponData, 2>& MainWeapons() const = 0;
  virtual const EquippedAbilityData& Ability() const = 0;
  Event<> AbilityUpdated;    // raised with every profile
  Event<int> WeaponUpdated;  // the slot that holds another weapon now

  virtual bool IsMainWeaponEquipped(int weaponId) const = 0;
  virtual bool CanEquipWeapon(int weaponId) const = 0;
  virtual bool CanEquipWeapon(const ServerWeaponContainer&) const = 0;
  // The weapon wears the skin that it was last given. The result comes when the slot changes, or at once when refused.
  virtual bool TryEquipMainWeapon(int slot, int weaponId, std::array<int, 3> abilities, Result = {}) = 0;
  virtual void TrySwapWeapons(Result refused = {}) = 0;
  virtual void TryEquipAbility(std::string_view abilityId) = 0;

  virtual const EquippedWeaponData* WeaponByRemoteId(int weaponId) const = 0;  // null: in no slot
  virtual std::vector<MainWeaponModel> MainWeaponModels() const = 0;
};
inline IPlayerEquipment& Equipment() { return *TheGame::ioc().getClass<IPlayerEquipment>(); }

}  // namespace game
