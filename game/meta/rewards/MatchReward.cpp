/*
 * Raises the pushed match reward as an event and gathers its skin ids into one list.
 */
#include "game/meta/rewards/MatchReward.h"

#include "game/meta/server/Pushed.h"

namespace game {

static const Pushed<MatchReward> registered{"match_reward"};

std::vector<MatchReward::SkinReward> MatchReward::Skins() const {
  using enum SkinType;
  // This order is the order of the result, avatars first; the pairs refer to the lists without
  // copying them.
  const std::pair<SkinType, const std::vector<int>&> lists[] = {
      {Avatar, skin.sk_avatar}, {Body, skin.sk_body},   {Head, skin.sk_head},
      {Helmet, skin.sk_items},  {Weapon, skin.sk_wpns},
  };
  std::vector<SkinReward> skins;
  for (const auto& [type, ids] : lists) {
    for (const int id : ids) skins.push_back({type, id});
  }
  return skins;
}

}  // namespace game
