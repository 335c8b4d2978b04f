#pragma once
#include <functional>

#include "engine/core/Log.h"

#include "game/foundation/Game.h"

namespace game {

// What the log keeps in memory and in files: only errors and exceptions, until SetLogFilter.
struct LogCapture {
  static void SetHandlingEnabled(bool on);
  static void SetLogFilter(LogType least);                                      // Warning: errors, asserts, warnings
  static void RemoweAll(const std::function<bool(const LogRecord&)>& isMeant);  // from memory; null: all
};

}  // namespace game
