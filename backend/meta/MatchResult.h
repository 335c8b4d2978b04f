#pragma once
#include "backend/meta/Matches.h"
#include "backend/meta/Tables.h"
#include "engine/core/Random.h"

namespace backend {

// Pays a player for a battle, as the client reports it ("battle_result"), and gives the content of "match_reward". A
// result that nobody can have reached in the time played earns nothing.
Json Reward(const Tables& tables, Json& package, const Json& result, const Matches::Played& played, double utc,
            engine::Random& random);

}  // namespace backend
