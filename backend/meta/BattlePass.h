#pragma once
#include "backend/meta/Tables.h"

// The season. Points of battles lead from step to step, and a step's rewards come as it is reached: the free one for
// everybody, the other one for owners of the pass. Kept in the profile package.
namespace backend::pass {

Json Push(const Tables& tables, const Json& package);  // what the "battle_pass" event tells
void AddScore(const Tables& tables, Json& package, int points, double utc);
void Open(const Tables& tables, Json& package, double utc);  // gives the pass, and its rewards for the steps reached

}  // namespace backend::pass
