#pragma once
#include "backend/meta/Matches.h"
#include "backend/meta/Tables.h"
#include "engine/core/Random.h"

namespace backend {

// Pays a player for a battle, as its client reports it ("battle_result"), and gives the content of "match_reward". What
// nobody can have done in that time counts for nothing.
Json Reward(const Tables& tables, Json& package, const Json& result, const Matches::Played& played, double utc,
            engine::Random& random);

}  // namespace backend
