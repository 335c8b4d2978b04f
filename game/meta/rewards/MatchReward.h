/*
 * Describes what a match earned the player, as read from JSON by Fields; skins come as one id list
 * per kind, which Skins() joins.
 */
#pragma once
#include <vector>
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

enum class ScoreType : int { None = 0, Kills = 1, Assists = 2, Deaths = 4, Points = 8 };  // bits: several may be set
// An enum class has no | of its own. Kills | Deaths is 1 | 4 = 5, a value without a name in the
// enum.
constexpr ScoreType operator|(ScoreType a, ScoreType b) { return ScoreType(int(a) | int(b)); }

// What a match brought: the push "match_reward".
struct MatchReward {
  enum class SkinType { Helmet, Head, Body, Avatar, Weapon };
  struct Reward {
    int WeaponExp = 0, HardExp = 0, Soft = 0, Hard = 0;
    static void Fields(auto&& field) {
      field("we", &Reward::WeaponExp);
      field("e", &Reward::HardExp);
      field("s", &Reward::Soft);
      field("h", &Reward::Hard);
    }
  };
  struct SkinReward {
    SkinType Type = SkinType::Helmet;
    int Id = 0;
  };
  struct SkinIds {  // as the server sends them
    std::vector<int> sk_avatar, sk_body, sk_head, sk_items, sk_wpns;
  };

  // Both are read whatever t says.
  Reward StandardReward, PremiumReward;
  std::vector<ScoreType> Medals;
  int t = 0;  // 1: the player has premium
  SkinIds skin;
  int FirstPlaceBonus = 0, TeamWinBonus = 0, TotalPoints = 0;

  // Any t but 1 means no premium, also the default 0 when the push leaves t out.
  bool IsPremium() const { return t == 1; }
  std::vector<SkinReward> Skins() const;

  static void Fields(auto&& field) {
    using T = MatchReward;
    field("r", &T::StandardReward);
    field("p", &T::PremiumReward);
    field("m", &T::Medals);
    field(Names<&T::t, &T::skin>);
    field("bonus_topscoreplayer", &T::FirstPlaceBonus);
    field("bonus_win_team_score", &T::TeamWinBonus);
    field("total_score", &T::TotalPoints);
  }
};

}  // namespace game
