#include "backend/meta/BattlePass.h"

#include <gtest/gtest.h>

#include "backend/meta/Market.h"

namespace backend {

namespace {

struct BattlePass : testing::Test {
  BattlePass() {
    tables.battlePass = Json::parse(R"({"uid": "spring", "steps": [
      {"step": 0, "scoreNeed": 100, "reward": {"items": [{"type_id": 0, "value": "s:10"}]},
                                    "premReward": {"items": [{"type_id": 0, "value": "h:1"}]}},
      {"step": 1, "scoreNeed": 300, "reward": {"items": [{"type_id": 6, "value": "50"}]},
                                    "premReward": {"items": [{"type_id": 0, "value": "h:10"}]}},
      {"step": 2, "scoreNeed": 350, "reward": {"items": [{"type_id": 0, "value": "s:1000"}]},
                                    "premReward": {"items": [{"type_id": 0, "value": "h:100"}]}}]})");
  }
  // Soft and hard money, then a letter for each step: F, the free reward is collected; B, both rewards are; -, none is.
  std::string State() const {
    std::string steps;
    const Json push = pass::Push(tables, package);
    for (const Json& step : push["steps"]) steps += step["premCollected"] ? 'B' : step["collected"] ? 'F' : '-';
    return std::to_string(Int(package["m"], "s")) + " " + std::to_string(Int(package["m"], "h")) + " " + steps;
  }

  Tables tables;
  Json package = {{"m", {{"s", 0}, {"h", 0}}}};
};

TEST_F(BattlePass, GivesEachRewardOnceAsItsStepIsReached) {
  pass::AddScore(tables, package, 99, 0);
  EXPECT_EQ(State(), "0 0 ---");
  pass::AddScore(tables, package, 1, 0), pass::AddScore(tables, package, -5, 0);
  EXPECT_EQ(State(), "10 0 F--");
  const Json battlePass = {{"items", {{{"type_id", 4}, {"value", ""}}}}};
  market::Give(tables, package, battlePass, 0);
  EXPECT_EQ(State(), "10 1 B--") << "also what was reached before";
  market::Give(tables, package, battlePass, 0);
  EXPECT_EQ(State(), "10 1 B--");
  pass::AddScore(tables, package, 200, 0);
  EXPECT_EQ(State(), "1010 111 BBB") << "the second step's points lead to the third";
}

TEST_F(BattlePass, ANewSeasonBeginsAnew) {
  pass::Open(tables, package, 0), pass::AddScore(tables, package, 100, 0);
  tables.battlePass["uid"] = "summer";
  EXPECT_EQ(State(), "10 1 ---");
  pass::AddScore(tables, package, 100, 0);
  EXPECT_EQ(State(), "20 1 F--");
}

}  // namespace

}  // namespace backend
