#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "engine/core/Event.h"
#include "game/meta/PlayerAppearance.h"
#include "game/meta/ProfileRecords.h"

namespace game {

// The signed-in player. Except for name and avatar, only the server changes it: ask the server, then wait for the
// event. A new profile replaces all of it, then raises every event in the order below.
class PlayerState : public Tracked {
 public:
  enum class AdminAccess { Player, Moderator, MainModerator, Admin, MainAdmin, Root };

  // False: the push is damaged, and nothing has changed.
  bool Restore(const std::string& json);
  static const TypeInfo& Record();  // the fields of the push that Restore reads

  const std::string& Id() const { return m_id; }
  bool Ifi() const { return m_ifi; }  // the profile is brand new
  AdminAccess Adm() const { return m_adm; }
  int TutorialStep() const { return m_tutorialStep; }
  int BattleCount() const { return m_battleCount; }

  const std::string& Name() const { return m_name; }
  void SetName(std::string name);  // takes effect before the server has answered
  const PlayerAppearance& SkinConfiguration() const { return SkinConfiguration(m_bodyType); }
  const PlayerAppearance& SkinConfiguration(BodyType type) const;  // the profile keeps one for each body type
  const std::string& ActiveAbility() const { return m_activeAbility; }
  int AvatarIndex() const { return m_avatarIndex; }
  void SetAvatarIndex(int index);  // takes effect before the server has answered
  const PlayerResources& Resources() const { return m_resources; }
  const PlayerWeapon& PrimaryWeapon() const { return m_weapons[0]; }
  const PlayerWeapon& SecondaryWeapon() const { return m_weapons[1]; }
  const PlayerProgressCollection& Progress() const { return m_progress; }
  const game::PlayerDynamicInfo& PlayerDynamicInfo() const { return m_info; }
  const game::PlayerRating& PlayerRating() const { return m_rating; }
  const game::WeaponList& WeaponList() const { return m_weaponList; }

  bool IsPremium() const { return PremiumTimeLeft() > 0; }
  std::int64_t PremiumTimeLeft() const;  // seconds; below 0 once it is over
  std::int64_t StepUpgradeTimeLeft() const;
  bool HasRunOut() const;  // premium or step upgrade has ended since the last profile came

  Event<const std::string&> OnNameChanged;
  Event<const PlayerAppearance&> OnSkinConfigurationChanged;
  Event<const std::string&> OnActiveAbilityChanged;
  Event<int> OnAvatarChanged;
  Event<std::int64_t> OnPremiumTimeChanged, OnStepUpgradeTimeChanged;  // their ends, unix seconds
  Event<const PlayerResources&> OnPlayerResoucesChanged;
  Event<int, const PlayerWeapon&> OnWeaponUpdated;  // a slot and its weapon; raised once for each slot
  Event<const PlayerProgressCollection&> OnProgressChanged;
  Event<const game::PlayerDynamicInfo&> OnDynamicInfoChanged;
  Event<const game::PlayerRating&> OnRatingChanged;
  Event<const game::WeaponList&> OnWeaponListChanged;
  Event<> Restored;

 private:
  void RaiseAll();

  std::string m_id;
  bool m_ifi = false;
  AdminAccess m_adm = AdminAccess::Player;
  int m_tutorialStep = 0, m_battleCount = 0;

  std::string m_name;
  BodyType m_bodyType = BodyType::HumanMale;
  std::array<PlayerAppearance, 2> m_appearances;  // by body type
  std::string m_activeAbility = "GrenadeAbility";
  int m_avatarIndex = 0;
  std::int64_t m_premiumTime = 0, m_stepUpgradeTime = 0;
  std::int64_t m_toldAt = 0;  // when the profile came, unix seconds
  PlayerResources m_resources;
  std::array<PlayerWeapon, 2> m_weapons;
  PlayerProgressCollection m_progress;
  game::PlayerDynamicInfo m_info;
  game::PlayerRating m_rating;
  game::WeaponList m_weaponList;
};

}  // namespace game
