#pragma once
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "game/foundation/Game.h"

namespace game {

// The time where the player is, by a pattern of strftime.
std::string LocalTime(const char* pattern, double utc = Clock::Utc());

struct LogWriterSettings {
  std::filesystem::path folder;
  std::uintmax_t maxFileSize = 256 * 1024;
  std::size_t maxFiles = 10;
};

// Writes records to files of limited size and number. Each record is on its way to the disk when the call returns, so a
// crash loses none.
class LogWriter {
 public:
  explicit LogWriter(LogWriterSettings settings);
  void Write(const LogRecord& record);
  // Packs all log files, the open one too, and returns the path of the archive. Empty: that failed.
  std::filesystem::path CompressLogs() const;

 private:
  void OpenNext(std::string_view title);
  void MakeRoom();
  bool IsFullFor(std::string_view line);

  LogWriterSettings m_settings;
  std::string m_run;  // when this run began; the first part of its files' names
  int m_index = 0;
  std::vector<std::filesystem::path> m_files;  // oldest first
  std::ofstream m_file;
  std::string m_waiting;  // what came while no file could be opened
};

}  // namespace game
