#pragma once
#include <functional>

#include "engine/core/Log.h"

#include "game/foundation/Game.h"

namespace game {

// What of the log is kept, in memory and in files: errors and exceptions, until somebody wants more.
struct LogCapture {
  static void SetHandlingEnabled(bool on);
  static void SetLogFilter(LogType least);                                      // Warning: errors, asserts and warnings
  static void RemoweAll(const std::function<bool(const LogRecord&)>& isMeant);  // from memory; null: all
};

}  // namespace game
