#pragma once
#include <string>

#include "engine/core/Event.h"

namespace engine {

enum class LogType { Error, Assert, Warning, Log, Exception };

struct LogRecord {
  LogType type;
  std::string text;
  std::string stack;  // type, hook and object in which it happened
};

// From any thread; what others than the main one write is delivered in the Receive phase.
struct Log {
  static void Write(LogType type, std::string text, std::string stack = {});
  static void Error(std::string text);
  static void Warning(std::string text);
  static void Info(std::string text);

  static void SetEnabled(bool on);  // off: only errors and exceptions pass
  static Event<const LogRecord&>& Received();
};

}  // namespace engine
