#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>
#include "engine/core/Event.h"
#include "game/meta/PlayerAppearance.h"
#include "game/meta/RemoteGameConfig.h"

namespace game {

struct Player_ClientPackage;

class PlayerResources {
 public:
  int Exp = 0, Soft = 0, Hard = 0;
  friend PlayerResources operator+(const PlayerResources&, const PlayerResources&);
  friend PlayerResources operator-(const PlayerResources&, const PlayerResources&);

  // What is missing to pay with, 0 when there is enough.
  int CheckSoft(int amount) const;
  int CheckHard(int amount) const;
  std::pair<int, int> CheckPrice(const CS_Coin&) const;  // soft, hard

  // Hard currency steps in where soft is short.
  struct Bill {
    bool enough = false;
    int soft = 0, hard = 0;
  };
  Bill CheckNeedResources(int soft, int hard) const;

  // Experience comes from the weapon first, then from the player.
  struct ExpBill {
    bool enough = false;
    int source = 0, player = 0;
  };
  ExpBill CheckExp(int amount, int source) const;
};

struct PlayerWeapon {  // one equipped
  int Id = 0;
  RemoteWeaponConfig RemoteConfig;
  int Exp = 0;
  std::string SkinId;
  int Ability0 = 0, Ability1 = 0, Ability2 = 0;
};

struct WeaponList {  // all owned
  struct Weapon {
    int Id = 0;
    std::string Skin;
    int Exp = 0;
  };
  std::vector<Weapon> Weapons;
  bool HasWeaponWithId(int) const;
  const Weapon* GetWeaponById(int) const;
};

struct PlayerDynamicInfo {
  int Level = 0, Tier = 0, Health = 0, Armor = 0, MeleeAttack = 0, Regeneration = 0;
  float BattleEffectiveVisual = 1;
  std::vector<int> BodySkins, HeadSkins, HelmetSkins, WeaponSkins, Avatars;  // owned, by catalogue id
};

struct PlayerProgressCollection {
  struct PlayerProgress {
    int Id = 0;
    bool Opened = false;
  };
  std::vector<PlayerProgress> Collection;
  bool HasProgressWithId(int) const;  // there and opened
};

struct PlayerRating {
  int Win = 0, Defeat = 0, TopKill = 0, TopScore = 0, TopAssists = 0, MinDeath = 0;
  int TotalKill = 0, TotalDeath = 0, TotalScore = 0, TotalAssists = 0;
};

// The signed-in player. Only the server changes it, piece by piece: ask the server, then wait for the event.
class PlayerState : public Tracked {
 public:
  enum class AdminAccess { Player, Moderator, MainModerator, Admin, MainAdmin, Root };

  void Restore(const std::string& json);
  Event<> Restored;  // after all the others

  const std::string& Id() const;
  bool Ifi() const;  // the profile is brand new
  AdminAccess Adm() const;
  int TutorialStep() const;
  int BattleCount() const;

  const std::string& Name() const;
  void SetName(std::string);  // ahead of the server's answer
  int AvatarIndex() const;
  const PlayerAppearance& SkinConfiguration() const;
  PlayerAppearance SkinConfiguration(BodyType) const;  // as the profile keeps it for the other body type
  const std::string& ActiveAbility() const;
  const PlayerResources& Resources() const;
  const PlayerWeapon& PrimaryWeapon() const;
  const PlayerWeapon& SecondaryWeapon() const;
  const game::WeaponList& WeaponList() const;
  const PlayerProgressCollection& Progress() const;
  const game::PlayerDynamicInfo& PlayerDynamicInfo() const;
  const game::PlayerRating& PlayerRating() const;

  bool IsPremium() const;
  std::int64_t PremiumTimeLeft() const;  // seconds; below 0 once it is over
  std::int64_t StepUpgradeTimeLeft() const;

  Event<const std::string&> OnNameChanged, OnActiveAbilityChanged;
  Event<int> OnAvatarChanged;
  Event<const PlayerAppearance&> OnSkinConfigurationChanged;
  Event<const PlayerResources&> OnPlayerResoucesChanged;
  Event<int, const PlayerWeapon&> OnWeaponUpdated;  // slot 0 or 1
  Event<const game::WeaponList&> OnWeaponListChanged;
  Event<const PlayerProgressCollection&> OnProgressChanged;
  Event<const game::PlayerDynamicInfo&> OnDynamicInfoChanged;
  Event<const game::PlayerRating&> OnRatingChanged;
  Event<std::int64_t> OnPremiumTimeChanged, OnStepUpgradeTimeChanged;  // their ends, unix seconds
};

}  // namespace game
