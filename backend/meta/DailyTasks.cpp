#include "backend/meta/DailyTasks.h"

#include <algorithm>
#include <cmath>

#include "backend/meta/Market.h"

namespace backend::tasks {

namespace {

constexpr int SecondsPerDay = 86400;
constexpr std::int64_t TasksPerDay = 3;

bool Fits(const Json& rule, const Json& action) {
  if (Int(rule, "t") != Int(action, "t", -1)) return false;
  const Json& only = Member(rule, "only");
  if (!only.is_object()) return true;
  return std::ranges::all_of(only.items(),
                             [&](const auto& wanted) { return Member(action, wanted.key()) == wanted.value(); });
}

// Gives the reward of a finished task, once.
bool Pay(const Tables& tables, Profile& profile, Json& task, double utc) {
  const Json* rule = FindBy(tables.dailyQuest, "templateId", Member(task, "templateId"));
  if (!rule || Flag(task, "collected") || Int(task, "value") < Int(*rule, "valueM")) return false;
  task["collected"] = true;
  market::Give(tables, profile.package, Member(*rule, "reward"), utc);
  return true;
}

}  // namespace

std::int64_t DayOf(double utc) { return static_cast<std::int64_t>(std::floor(utc / SecondsPerDay)); }

bool BeginDay(const Tables& tables, Profile& profile, double utc) {
  const std::int64_t day = DayOf(utc);
  if (day + 1 < profile.day) profile.day = day;  // given when the clock was days ahead: these tasks end tonight
  if (day <= profile.day) return false;          // the same day, or an earlier one if the clock was set back
  profile.day = day;
  // Whoever is in a battle at midnight, or has left after the last one, can't collect any more.
  for (Json& task : profile.tasks) Pay(tables, profile, task, utc);
  profile.tasks = Json::array();
  const auto count = static_cast<std::int64_t>(tables.dailyQuest.size());
  for (std::int64_t i = 0; i < std::min(TasksPerDay, count); ++i) {
    const std::string id =
        Text(tables.dailyQuest[static_cast<std::size_t>((day * TasksPerDay + i) % count)], "templateId");
    profile.tasks.push_back(
        {{"uid", std::to_string(day) + "-" + id}, {"templateId", id}, {"value", 0}, {"collected", false}});
  }
  return true;
}

Json Push(const Tables& tables, Profile& profile, double utc) {
  BeginDay(tables, profile, utc);
  const std::int64_t end = (profile.day + 1) * SecondsPerDay;
  Json list = Json::array();
  for (const Json& task : profile.tasks) {
    const Json* rule = FindBy(tables.dailyQuest, "templateId", Member(task, "templateId"));
    if (!rule) continue;
    const int value = Int(task, "value"), target = Int(*rule, "valueM");
    list.push_back({{"uid", Member(task, "uid")},
                    {"templateId", Member(task, "templateId")},
                    {"timeToEnd", static_cast<double>(end) - utc},
                    {"title", Text(*rule, "title")},
                    {"desc", Text(*rule, "desc")},
                    {"value", value},
                    {"valueM", target},
                    {"collectedReward", Flag(task, "collected")},
                    {"isFull", value >= target},
                    {"reward", Member(*rule, "reward")}});
  }
  return {{"rt", end}, {"q", list}};
}

Growth Count(const Tables& tables, Profile& profile, const Json& action, double utc) {
  BeginDay(tables, profile, utc);
  Growth growth = Growth::None;
  for (Json& task : profile.tasks) {
    const Json* rule = FindBy(tables.dailyQuest, "templateId", Member(task, "templateId"));
    if (!rule || !Fits(*rule, action)) continue;
    const std::string add = Text(*rule, "add");
    const int value = Int(task, "value"), target = Int(*rule, "valueM");
    const int step = add.empty() ? 1 : Int(action, add);
    if (step <= 0 || value >= target) continue;
    task["value"] = value + std::min(step, target - value);
    growth = std::max(growth, step < target - value ? Growth::Some : Growth::Finished);
  }
  return growth;
}

bool Collect(const Tables& tables, Profile& profile, const std::string& uid, double utc) {
  BeginDay(tables, profile, utc);
  Json* task = FindBy(profile.tasks, "uid", uid);
  return task && Pay(tables, profile, *task, utc);
}

}  // namespace backend::tasks
