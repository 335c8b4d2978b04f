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
}

}  // namespace

}  // namespace backend
