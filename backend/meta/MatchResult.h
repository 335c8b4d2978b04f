#pragma once
#include "backend/meta/Matches.h"
#include "backend/meta/Tables.h"
#include "engine/core/Random.h"

namespace backend {

// Pays a player for a battle, as the client reports it ("battle_result"), and gives the content of "match_reward". A
// score that nobody can have reached in the time played counts as none.
Json Reward(const Tables& tables, Json& package, const Json& report, const Matches::Played& played, double utc,
            engine::Random& random);

}  // namespace backend
