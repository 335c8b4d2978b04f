#include "game/meta/rewards/MatchReward.h"

#include "game/meta/server/PushReader.h"

namespace game {
namespace {

MatchReward::Reward ToReward(const CS_Coin& coin) { return {.WeaponExp = coin.we, .HardExp = coin.e, .Soft = coin.s}; }

std::vector<MatchReward::SkinReward> ToSkins(const CS_RewardSkinModel& model) {
  using enum MatchReward::SkinType;
  const std::pair<MatchReward::SkinType, const std::vector<int>&> lists[] = {
      {Avatar, model.sk_avatar}, {Body, model.sk_body},   {Head, model.sk_head},
      {Helmet, model.sk_items},  {Weapon, model.sk_wpns},
  };
  std::vector<MatchReward::SkinReward> skins;
  for (const auto& [type, ids] : lists) {
    for (const int id : ids) skins.push_back({type, id});
  }
  return skins;
}

}  // namespace

std::optional<MatchReward> MatchReward::FromJson(std::string_view push) {
  const std::optional<Json> json = ParsePush(push, "match_reward", {"r", "p", "m", "skin"});
  Match_RewardPackage package;
  if (!json || !HasAll((*json)["skin"], "match_reward.skin", {"sk_body", "sk_head", "sk_items", "sk_wpns"}) ||
      !engine::FromJson(*json, package)) {
    return std::nullopt;
  }
  return MatchReward{
      .StandardReward = ToReward(package.r),
      .PremiumReward = ToReward(package.p),
      .Medals = package.m,
      .IsPremium = package.t == 1,
      .Skins = ToSkins(package.skin),
      .FirstPlaceBonus = package.bonus_topscoreplayer,
      .TeamWinBonus = package.bonus_win_team_score,
      .TotalPoints = package.total_score,
  };
}

}  // namespace game
