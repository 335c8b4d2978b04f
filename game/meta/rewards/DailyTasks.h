/*
 * Holds the daily tasks as the server pushes them; Fields ties the members to the JSON keys they
 * are read from.
 */
#pragma once
#include <string>
#include <vector>
#include "game/meta/WireRecords.h"

namespace game {

struct DailyTask {
  std::string guid, templateId;
  float timeToEnd = 0;
  std::string Title, Description;
  int CurrentValue = 0, TargetValue = 0;
  bool Collected = false, Passed = false;
  CS_RewardBucket Reward;

  // Passed is the server's word and isn't worked out here: a task at 5 of 5 with Passed false
  // can't be collected.
  bool CanBeCollected() const { return Passed && !Collected; }
  void TryCollect() const;  // the answer is the next DailyTaskCollection

  static void Fields(auto&& field) {
    using T = DailyTask;
    field("uid", &T::guid);
    // No key is given, so the member's own name serves as one: renaming a member here changes what
    // is read.
    field(Names<&T::templateId, &T::timeToEnd>);
    field(CamelCase<&T::Title>);
    field("desc", &T::Description);
    field("value", &T::CurrentValue);
    field("valueM", &T::TargetValue);
    field("collectedReward", &T::Collected);
    field("isFull", &T::Passed);
    field(CamelCase<&T::Reward>);
  }
};

struct DailyTaskCollection {   // today's tasks: the push "daily_quest"
  std::int64_t ResetTime = 0;  // unix seconds
  std::vector<DailyTask> Tasks;
  double TimeToNextUpdate() const;  // seconds; below 0: overdue
  bool Settle() const;

  static void Fields(auto&& field) {
    field("rt", &DailyTaskCollection::ResetTime);
    field("q", &DailyTaskCollection::Tasks);
  }
};

}  // namespace game
