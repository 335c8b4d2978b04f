#pragma once
#include <string>

#include "engine/core/Event.h"

namespace engine {

enum class LogType { Error, Assert, Warning, Log, Exception };
struct LogRecord {
  LogType type;
  std::string text, stack;
};            // stack: type, hook and object in which it happened
struct Log {  // any thread; from others it is delivered in Receive
  static void Write(LogType, std::string text, std::string stack = {});
  static void Error(std::string);
  static void Warning(std::string);
  static void Info(std::string);
  static void SetEnabled(bool);  // off: only errors and exceptions pass
  static Event<const LogRecord&>& Received();
};

}  // namespace engine
