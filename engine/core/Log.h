#pragma once
#include <string>

#include "engine/core/Event.h"

namespace engine {

enum class LogType { Error, Assert, Warning, Log, Exception };

struct LogRecord {
  LogType type;
  std::string text;
  std::string stack;       // type, hook and object in which it happened
  bool isDropped = false;  // a warning of Log::Dropped
};

// Any thread may call it; lines of other threads than the main one are delivered in the Receive phase.
struct Log {
  static void Write(LogType type, std::string text, std::string stack = {}, bool isDropped = false);
  static void Error(std::string text);
  static void Warning(std::string text);
  static void Info(std::string text);
  // A warning: somebody has sent something that was refused. Where nobody cheats that is a fault, and the headless game
  // fails.
  static void Dropped(std::string text);

  static void SetEnabled(bool on);  // off: only errors, exceptions and what is dropped pass
  static Event<const LogRecord&>& Received();
};

}  // namespace engine
