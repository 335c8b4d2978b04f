#pragma once
#include <optional>
#include <string_view>
#include <vector>
#include "engine/assets/Record.h"
#include "game/meta/WireRecords.h"

namespace game {

enum class ScoreType : int { None = 0, Kills = 1, Assists = 2, Deaths = 4, Points = 8 };  // may be added up
constexpr ScoreType operator|(ScoreType a, ScoreType b) { return ScoreType(int(a) | int(b)); }

// What a match brought.
struct MatchReward {
  enum class SkinType { Helmet, Head, Body, Avatar, Weapon };
  struct Reward {
    int WeaponExp = 0, HardExp = 0, Soft = 0;
  };
  struct SkinReward {
    SkinType Type = SkinType::Helmet;
    int Id = 0;
    static void Fields(auto&& field) { field(Names<&SkinReward::Type, &SkinReward::Id>); }
  };

  Reward StandardReward, PremiumReward;
  std::vector<ScoreType> Medals;
  bool IsPremium = false;
  std::vector<SkinReward> Skins;
  int FirstPlaceBonus = 0, TeamWinBonus = 0, TotalPoints = 0;
  static std::optional<MatchReward> FromJson(std::string_view);
};

struct CS_RewardSkinModel {  // catalogue ids
  std::vector<int> sk_body, sk_head, sk_items, sk_wpns, sk_avatar;

  static void Fields(auto&& field) {
    using T = CS_RewardSkinModel;
    field("sk_body", &T::sk_body);
    field("sk_head", &T::sk_head);
    field("sk_items", &T::sk_items);
    field("sk_wpns", &T::sk_wpns);
    field("sk_avatar", &T::sk_avatar);
  }
};

struct Match_RewardPackage {  // "match_reward"
  CS_Coin r, p;               // for everybody; for premium players
  std::vector<ScoreType> m;
  int t = 0;  // 1: is premium
  CS_RewardSkinModel skin;
  int bonus_topscoreplayer = 0, bonus_win_team_score = 0, total_score = 0;

  static void Fields(auto&& field) {
    using T = Match_RewardPackage;
    field("r", &T::r);
    field("p", &T::p);
    field("m", &T::m);
    field("t", &T::t);
    field("skin", &T::skin);
    field("bonus_topscoreplayer", &T::bonus_topscoreplayer);
    field("bonus_win_team_score", &T::bonus_win_team_score);
    field("total_score", &T::total_score);
  }
};

}  // namespace game
