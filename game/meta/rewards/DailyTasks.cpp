#include "game/meta/rewards/DailyTasks.h"

#include "engine/core/Engine.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/Request.h"

namespace game {

void DailyTask::TryCollect() const {
  CinderLog::LogWarning("Tryint to pickup reward with id {0}", guid);
  ClientServerController::Request().Player_Update(ClientServerCommands::daily_collect, guid);
}

bool DailyTaskCollection::Restore(const std::string& json) {
  if (!ReadJson(json, *this)) return false;
  CinderLog::LogWarning("[Daily tasks] Task cnt: {0}, Time to task update: {1}", m_tasks.size(),
                        TimeUtils::GetHMSTimeStr(TimeToNextUpdate()));
  Updated.Raise();
  return true;
}

double DailyTaskCollection::TimeToNextUpdate() const {
  return static_cast<double>(m_unixResetTimeInSeconds) - Clock::Utc();
}

}  // namespace game
