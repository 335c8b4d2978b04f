#pragma once
#include <vector>

#include "backend/meta/Tables.h"
#include "engine/core/Random.h"

namespace backend {

// A bot as the host of a battle gets it: a random look and name, and two weapons that a player of that level may have.
// `others`: packages of bots whose names are taken. The team is left to the caller.
Json MakeBot(const Tables& tables, int id, int level, const std::vector<Json>& others, engine::Random& random);

}  // namespace backend
