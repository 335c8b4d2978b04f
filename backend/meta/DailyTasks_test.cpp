#include "backend/meta/DailyTasks.h"

#include <gtest/gtest.h>

namespace backend {

namespace {

TEST(DailyTasks, AreOthersEachDayUntilMidnight) {
  constexpr int Day = 86400;  // seconds
  Tables tables;
  tables.dailyQuest = Json::array();
  for (const char* name : {"a", "b", "c", "d", "e", "f"}) tables.dailyQuest.push_back({{"templateId", name}});
  Profile profile;
  const auto told = [&](int utc) {
    const Json push = tasks::Push(tables, profile, utc);
    std::string names;
    for (const Json& task : push["q"]) names += task["templateId"].get<std::string>();
    return names + " until " + std::to_string(push["rt"].get<int>());
  };
  EXPECT_EQ(told(4 * Day), "abc until " + std::to_string(5 * Day));
  EXPECT_EQ(told(5 * Day - 1), "abc until " + std::to_string(5 * Day));
  EXPECT_EQ(told(5 * Day), "def until " + std::to_string(6 * Day));
  EXPECT_EQ(told(401 * Day), "def until " + std::to_string(402 * Day));
  EXPECT_EQ(told(7 * Day), "def until " + std::to_string(8 * Day)) << "the clock was wrong for a while";
  EXPECT_EQ(told(8 * Day), "abc until " + std::to_string(9 * Day));
}

TEST(DailyTasks, ArePaidAtMidnightIfNobodyHasCollectedThem) {
  constexpr int Day = 86400;  // seconds
  Tables tables;
  tables.dailyQuest = Json::parse(
      R"([{"templateId": "kill", "t": 1, "valueM": 1, "reward": {"items": [{"type_id": 0, "value": "s:50"}]}}])");
  Profile profile;
  const auto coins = [&] { return Int(Member(profile.package, "m"), "s"); };
  for (const bool collects : {false, true}) {
    const int before = coins(), day = collects ? 6 : 4;
    tasks::Count(tables, profile, {{"t", 1}}, day * Day);
    if (collects) tasks::Collect(tables, profile, profile.tasks[0]["uid"], day * Day);
    tasks::BeginDay(tables, profile, (day + 1) * Day);
    EXPECT_EQ(coins(), before + 50);
    tasks::BeginDay(tables, profile, (day + 2) * Day);
    EXPECT_EQ(coins(), before + 50) << "a task that isn't finished";
  }
}

TEST(DailyTasks, GrowByWhatTheyAreAbout) {
  Tables tables;
  tables.dailyQuest = Json::parse(R"([{"templateId": "damage", "t": 0, "add": "d", "valueM": 100},
                                      {"templateId": "heads", "t": 0, "only": {"h": true}, "valueM": 2},
                                      {"templateId": "kills", "t": 1, "valueM": 5}])");
  Profile profile;
  const auto after = [&](const char* action) {
    tasks::Count(tables, profile, Json::parse(action), /*utc=*/86400);
    std::string values;
    for (const Json& task : profile.tasks) values += task["value"].dump() + " ";
    return values;
  };
  EXPECT_EQ(after(R"({"t": 0, "d": 30, "h": false})"), "30 0 0 ");
  EXPECT_EQ(after(R"({"t": 0, "d": 30, "h": true})"), "60 1 0 ");
  EXPECT_EQ(after(R"({"t": 1, "s": 2})"), "60 1 1 ");
}

}  // namespace

}  // namespace backend
