#pragma once
#include "backend/meta/Tables.h"

// The season's battle pass. Points from battles lead from step to step, and each step gives its rewards as it is
// reached: a free one to everybody, and another one to owners of the pass. Progress is kept in the profile package.
namespace backend::pass {

Json Push(const Tables& tables, const Json& package);  // what the "battle_pass" event tells
void AddScore(const Tables& tables, Json& package, int points, double utc);
void Open(const Tables& tables, Json& package, double utc);  // gives the pass, and its rewards for the steps reached

}  // namespace backend::pass
