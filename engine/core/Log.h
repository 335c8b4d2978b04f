#pragma once
#include <string>

#include "engine/core/Event.h"

namespace engine {

enum class LogType { Error, Assert, Warning, Log, Exception };

struct LogRecord {
  LogType type;
  std::string text;
  std::string stack;       // where an exception was thrown, like "PlayerController.OnFrame on Player-1-Ann"
  bool isDropped = false;  // a warning of Log::Dropped
};

// Any thread may call it; what other threads than the main one write reaches Received() before the next Phase::Receive.
struct Log {
  static void Write(LogType type, std::string text, std::string stack = {}, bool isDropped = false);
  static void Error(std::string text);
  static void Warning(std::string text);
  static void Info(std::string text);
  // Warns that the game refused what somebody else's game or a server has sent. A headless game, where nobody cheats,
  // counts it as a fault, and fails.
  static void Dropped(std::string text);

  static void SetEnabled(bool on);  // off: only errors, exceptions and Dropped() pass
  static Event<const LogRecord&>& Received();
};

}  // namespace engine
