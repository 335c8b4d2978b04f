#pragma once
#include <string>
#include <vector>
#include "engine/core/Event.h"
#include "game/meta/WireRecords.h"
#include "game/meta/rewards/DailyTasksEventAggregator.h"

namespace game {

struct DailyTask {
  std::string guid, templateId;
  float timeToEnd = 0;
  std::string Title, Description;
  int CurrentValue = 0, TargetValue = 0;
  bool Collected = false, Passed = false;
  CS_RewardBucket Reward;

  bool CanBeCollected() const { return Passed && !Collected; }
  void TryCollect() const;  // the answer is the next push

  static void Fields(auto&& field) {
    using T = DailyTask;
    field("uid", &T::guid);
    field("templateId", &T::templateId);
    field("timeToEnd", &T::timeToEnd);
    field("title", &T::Title);
    field("desc", &T::Description);
    field("value", &T::CurrentValue);
    field("valueM", &T::TargetValue);
    field("collectedReward", &T::Collected);
    field("isFull", &T::Passed);
    field("reward", &T::Reward);
  }
};

// Today's tasks. It reports the player's deeds to the server by itself.
class DailyTaskCollection : public Tracked {
 public:
  // False: the push is damaged, and nothing has changed.
  bool Restore(const std::string& json);
  const std::vector<DailyTask>& Tasks() const { return m_tasks; }
  double TimeToNextUpdate() const;  // seconds; below 0: overdue
  Event<> Updated;

  static void Fields(auto&& field) {
    field("rt", &DailyTaskCollection::m_unixResetTimeInSeconds);
    field("q", &DailyTaskCollection::m_tasks);
  }

 private:
  std::int64_t m_unixResetTimeInSeconds = 0;
  std::vector<DailyTask> m_tasks;
  DailyTasksEventAggregator m_eventAggregator;
};

}  // namespace game
