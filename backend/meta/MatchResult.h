#pragma once
#include "backend/meta/Tables.h"
#include "engine/core/Random.h"

namespace backend {

// Pays a player for a battle, as its client reports it ("battle_result"), and gives the content of "match_reward".
Json Reward(const Tables& tables, Json& package, const Json& result, double utc, engine::Random& random);

}  // namespace backend
