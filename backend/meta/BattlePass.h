#pragma once
#include "backend/meta/Tables.h"

// The season. Points of battles lead from step to step, and a step's reward comes as it is reached: the free one for
// everybody, the other for who has the pass. Kept in the profile package.
namespace backend::pass {

Json Push(const Tables& tables, const Json& package);  // of the "battle_pass" event
void AddScore(const Tables& tables, Json& package, int points, double utc);
void Open(const Tables& tables, Json& package, double utc);  // gives the pass, and what it would have brought so far

}  // namespace backend::pass
