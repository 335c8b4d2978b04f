#pragma once
#include <filesystem>
#include <span>
#include <string_view>

#include "engine/core/Log.h"
#include "game/foundation/tools/Format.h"

namespace game {

// Where the game writes its log. Texts take "{0}", "{1}" and arguments.
struct CinderLog {
  static void Log(std::string_view text, const auto&... a) { engine::Log::Info(Format(text, a...)); }
  static void LogWarning(std::string_view text, const auto&... a) { engine::Log::Warning(Format(text, a...)); }
  static void LogError(std::string_view text, const auto&... a) { engine::Log::Error(Format(text, a...)); }

  // Start-up hook: from now on errors and exceptions are kept, in memory and in files.
  static void Init();
  static std::span<const LogRecord> Messages();  // the last hundred, newest first
  static std::filesystem::path CompressLogs();   // all log files in one new archive, to be mailed; empty: that failed
};

}  // namespace game
