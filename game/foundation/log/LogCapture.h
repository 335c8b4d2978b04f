#pragma once
#include <functional>

#include "engine/core/Log.h"

#include "game/foundation/Game.h"

namespace game {

// What the log keeps in memory and in files: only errors and exceptions, until SetLogFilter.
struct LogCapture {
  static void SetHandlingEnabled(bool on);
  static void SetLogFilter(LogType least);                                      // keeps `least` and what is worse
  static void RemoweAll(const std::function<bool(const LogRecord&)>& isMeant);  // forgets records in memory; null: all
};

}  // namespace game
