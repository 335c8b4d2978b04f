#pragma once
#include <deque>
#include <filesystem>

#include "engine/assets/Record.h"
#include "engine/core/Log.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Lives as long as the process. For accounts that may use developers' tools it keeps the engine's log, listens to keys,
// and puts the developer's tuning in force.
//   Back-quote, or a shake: the console. Equals and minus: time goes faster and slower.
class Console : public BaseGameObject {
 public:
  struct Message {
    double time;  // UTC, seconds since 1970
    LogRecord record;
  };
  static Ref<Console> Instance();  // null until the services are made

  const std::deque<Message>& Logs() const { return m_logs; }  // oldest first; the last few thousand
  Event<> LogsChanged;
  bool ExceptionToLog = false;  // each exception writes the log to a file
  void Clear();
  // Writes the log to a file in the game's data folder, at most once a minute. Returns its path; empty: none written.
  std::filesystem::path ExportToFile() const;

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&Console::ExceptionToLog>); }

 private:
  void HandleLog(const LogRecord& record);
  void ListenToKeys();
  bool TakeShake();

  std::deque<Message> m_logs;
  bool m_isOn = false, m_isShaking = false;
};

}  // namespace game
