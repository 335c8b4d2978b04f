#include "backend/meta/BattlePass.h"

#include <algorithm>

#include "backend/meta/Market.h"
#include "backend/meta/ProfileKeys.h"

namespace backend::pass {

namespace {

constexpr const char *Season = "uid", *Score = "sc", *HasPass = "pr";

// The player's progress in the current season; a new season begins with none.
Json& StateOf(const Tables& tables, Json& package) {
  Json& state = package[keys::Pass];
  const std::string season = Text(tables.battlePass, "uid");
  if (Text(state, Season) != season) state = {{Season, season}, {Score, 0}, {HasPass, false}};
  return state;
}

}  // namespace

Json Push(const Tables& tables, const Json& package) {
  Json own = package;
  const Json& state = StateOf(tables, own);
  Json push = tables.battlePass;
  for (Json& step : push["steps"]) {
    const int need = Int(step, "scoreNeed"), score = Int(state, Score);
    step["score"] = std::min(score, need);
    step["collected"] = score >= need;
    step["premCollected"] = score >= need && Flag(state, HasPass);
  }
  return push;
}

void AddScore(const Tables& tables, Json& package, int points, double utc) {
  constexpr int Most = 1'000'000;
  Json& state = StateOf(tables, package);
  const int before = Int(state, Score), after = std::min(before + std::clamp(points, 0, Most), Most);
  const bool hasPass = Flag(state, HasPass);
  state[Score] = after;
  for (const Json& step : Member(tables.battlePass, "steps")) {
    const int need = Int(step, "scoreNeed");
    if (need <= before || need > after) continue;
    market::Give(tables, package, Member(step, "reward"), utc);
    if (hasPass) market::Give(tables, package, Member(step, "premReward"), utc);
  }
}

void Open(const Tables& tables, Json& package, double utc) {
  Json& state = StateOf(tables, package);
  if (Flag(state, HasPass)) return;
  state[HasPass] = true;
  const int score = Int(state, Score);
  for (const Json& step : Member(tables.battlePass, "steps")) {
    if (Int(step, "scoreNeed") <= score) market::Give(tables, package, Member(step, "premReward"), utc);
  }
}

}  // namespace backend::pass
