/*
 * Keeps the last pushed list of daily tasks and asks the server for a task's reward.
 */
#include "game/meta/rewards/DailyTasks.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/server/Request.h"

namespace game {

static const PushedAndKept<DailyTaskCollection> registered{"daily_quest"};

bool DailyTaskCollection::Settle() const {
  // An overdue reset is logged as no time left, since TimeToNextUpdate goes below 0 then.
  CinderLog::LogWarning("[Daily tasks] Task cnt: {0}, Time to task update: {1}", Tasks.size(),
                        TimeUtils::GetHMSTimeStr(std::max(TimeToNextUpdate(), 0.0)));
  return true;
}

void DailyTask::TryCollect() const {
  CinderLog::LogWarning("Tryint to pickup reward with id {0}", guid);
  // Collected isn't set here; it changes with the server's next list.
  ClientServerController::Request().Player_Update(ClientServerCommands::daily_collect, guid);
}

double DailyTaskCollection::TimeToNextUpdate() const { return static_cast<double>(ResetTime) - Clock::Utc(); }

}  // namespace game
