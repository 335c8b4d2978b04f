#include "game/foundation/log/CinderLog.h"

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "game/foundation/log/LogWriter.h"
#include "game/foundation/tools/Collections.h"

namespace game {
namespace {

struct LogKeeper : Tracked {
  LogKeeper() {
    Log::Received() += {this, &LogKeeper::Keep};
    Log::SetEnabled(false);
  }
  void Keep(const LogRecord& record) {
    if (record.type != LogType::Error && record.type != LogType::Exception) return;
    messages.Push(record);
    writer.Write(record);
  }
  ExtendedStack<LogRecord> messages{100};
  LogWriter writer{{.folder = Folders::Data() / "Logs"}};
};
Global<LogKeeper> keeper;

}  // namespace

void CinderLog::Init() { *keeper; }

std::span<const LogRecord> CinderLog::Messages() { return {keeper->messages.begin(), keeper->messages.end()}; }

std::filesystem::path CinderLog::CompressLogs() { return keeper->writer.CompressLogs(); }

}  // namespace game
