#pragma once
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "game/meta/RemoteGameConfig.h"

namespace game {

// Parts of a profile, and the keys under which the server sends them.

struct PlayerResources {
  int Exp = 0, Soft = 0, Hard = 0;
  friend PlayerResources operator+(const PlayerResources&, const PlayerResources&);
  friend PlayerResources operator-(const PlayerResources&, const PlayerResources&);

  // How much is missing to pay the amount; 0: there is enough.
  int CheckSoft(int amount) const;
  int CheckHard(int amount) const;
  std::pair<int, int> CheckPrice(const CS_Coin& price) const;  // missing soft and hard currency

  static int SoftToHard(int soft);
  static int HardToSoft(int hard);

  // What a price takes from the player: hard currency pays for the soft currency that is missing.
  struct Bill {
    bool enough = false;
    int soft = 0, hard = 0;
    bool operator==(const Bill&) const = default;
  };
  Bill CheckNeedResources(int soft, int hard) const;

  // What a price in experience takes: first the weapon's experience, then the player's.
  struct ExpBill {
    bool enough = false;
    int source = 0, player = 0;
    bool operator==(const ExpBill&) const = default;
  };
  ExpBill CheckExp(int amount, int source) const;

  static void Fields(auto&& field) {
    field("e", &PlayerResources::Exp);
    field("s", &PlayerResources::Soft);
    field("h", &PlayerResources::Hard);
  }
};

struct PlayerWeapon {  // a weapon that is equipped
  int Id = 0;
  RemoteWeaponConfig RemoteConfig;  // the server's numbers for it, with its upgrades
  int Exp = 0;
  std::string SkinId;
  int Ability0 = 0, Ability1 = 0, Ability2 = 0;  // ids of passive abilities

  static void Fields(auto&& field) {
    using T = PlayerWeapon;
    field("i", &T::Id);
    field("d", &T::RemoteConfig);
    field("e", &T::Exp);
    field("s", &T::SkinId);
    field("m0", &T::Ability0);
    field("m1", &T::Ability1);
    field("m2", &T::Ability2);
  }
};

struct WeaponList {  // all weapons that the player owns
  struct Weapon {
    int Id = 0;
    std::string Skin;
    int Exp = 0;

    static void Fields(auto&& field) {
      field("i", &Weapon::Id);
      field("e", &Weapon::Exp);
      field("s", &Weapon::Skin);
    }
  };
  std::vector<Weapon> Weapons;
  bool HasWeaponWithId(int id) const { return GetWeaponById(id) != nullptr; }
  const Weapon* GetWeaponById(int id) const { return FindBy(Weapons, id, &Weapon::Id); }  // null: not owned
};

struct PlayerDynamicInfo {
  int Level = 0, Tier = 0, Health = 0, Armor = 0, MeleeAttack = 0, Regeneration = 0;
  float BattleEffectiveVisual = 1;
  std::vector<int> BodySkins, HeadSkins, HelmetSkins, WeaponSkins, Avatars;  // owned, by catalogue id

  static void Fields(auto&& field) {
    using T = PlayerDynamicInfo;
    field(SnakeCase<&T::Level, &T::Tier, &T::Health, &T::Armor, &T::MeleeAttack, &T::Regeneration>);
    field(CamelCase<&T::BattleEffectiveVisual>);
    field("sk_body", &T::BodySkins);
    field("sk_head", &T::HeadSkins);
    field("sk_items", &T::HelmetSkins);
    field("sk_wpns", &T::WeaponSkins);
    field("sk_avatar", &T::Avatars);
  }
};

struct PlayerProgressCollection {  // nodes of the weapons' graph
  struct PlayerProgress {
    int Id = 0, State = 0;
    bool Opened() const { return State > 0; }

    static void Fields(auto&& field) {
      field("pid", &PlayerProgress::Id);
      field("s", &PlayerProgress::State);
    }
  };
  std::vector<PlayerProgress> Collection;
  bool HasProgressWithId(int id) const;  // the player has this node, and it is opened
};

struct PlayerRating {
  int Win = 0, Defeat = 0, TopKill = 0, TopScore = 0, TopAssists = 0, MinDeath = 0;
  int TotalKill = 0, TotalDeath = 0, TotalScore = 0, TotalAssists = 0;

  static void Fields(auto&& field) {
    using T = PlayerRating;
    field(SnakeCase<&T::Win, &T::Defeat, &T::TopKill, &T::TopScore, &T::TopAssists, &T::MinDeath, &T::TotalKill,
                    &T::TotalDeath, &T::TotalScore, &T::TotalAssists>);
  }
};

}  // namespace game
