#include "game/meta/rewards/DailyTasks.h"

#include "engine/core/Engine.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/server/Request.h"

namespace game {

static const PushedAndKept<DailyTaskCollection> registered{"daily_quest"};

void DailyTask::TryCollect() const {
  CinderLog::LogWarning("Tryint to pickup reward with id {0}", guid);
  ClientServerController::Request().Player_Update(ClientServerCommands::daily_collect, guid);
}

double DailyTaskCollection::TimeToNextUpdate() const { return static_cast<double>(ResetTime) - Clock::Utc(); }

}  // namespace game
