#include "game/foundation/log/CinderLog.h"

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "game/foundation/log/LogWriter.h"

namespace game {
namespace {

struct LogKeeper : Tracked {
  LogKeeper() {
    Log::Received() += {this, &LogKeeper::Keep};
    Log::SetEnabled(false);
  }
  void Keep(const LogRecord& record) {
    if (record.type != LogType::Error && record.type != LogType::Exception) return;
    writer.Write(record);
  }
  LogWriter writer{{.folder = Folders::Data() / "Logs"}};
};
Global<LogKeeper> keeper;

}  // namespace

void CinderLog::Init() { *keeper; }

std::filesystem::path CinderLog::CompressLogs() { return keeper->writer.CompressLogs(); }

}  // namespace game
