#include "game/foundation/log/CinderLog.h"

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "game/foundation/log/LogCapture.h"
#include "game/foundation/log/LogWriter.h"
#include "game/foundation/tools/Collections.h"

namespace game {
namespace {

struct LogKeeper : Tracked {
  LogKeeper() {
    Listen(true);
    Log::SetEnabled(false);
  }
  void Listen(bool on) {
    Log::Received() -= {this, &LogKeeper::Keep};
    if (on) Log::Received() += {this, &LogKeeper::Keep};
  }
  void SetFilter(LogType least) {
    filter = least;
    // A later, stricter filter doesn't switch the log off again: the developers' console answers through it.
    if (least > LogType::Error) Log::SetEnabled(true);
  }
  void Keep(const LogRecord& record) {
    if (record.type > filter && record.type != LogType::Exception) return;
    messages.Push(record);
    writer.Write(record);
  }
  LogType filter = LogType::Error;
  ExtendedStack<LogRecord> messages{100};
  LogWriter writer{{.folder = Folders::Data() / "Logs"}};
};
Global<LogKeeper> keeper;

}  // namespace

void CinderLog::Init() { *keeper; }

void LogCapture::SetHandlingEnabled(bool on) { keeper->Listen(on); }
void LogCapture::SetLogFilter(LogType least) { keeper->SetFilter(least); }
void LogCapture::RemoweAll(const std::function<bool(const LogRecord&)>& isMeant) {
  keeper->messages.RemoweAll(isMeant);
}

std::span<const LogRecord> CinderLog::Messages() { return {keeper->messages.begin(), keeper->messages.end()}; }

std::filesystem::path CinderLog::CompressLogs() { return keeper->writer.CompressLogs(); }

}  // namespace game
