#include "game/devtools/Console.h"

#include <algorithm>
#include <sstream>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"
#include "game/devtools/ConsoleView.h"
#include "game/devtools/DeveloperAccess.h"
#include "game/devtools/Tuning.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/log/LogWriter.h"

namespace game {
namespace {

Ref<Console> instance;

constexpr const char* LongDate = "%A, %d %B %Y %H:%M:%S";

bool IsTyping() {
  const Ref<SceneObject> selected = SelectedObject();
  const auto field = selected ? selected->Find<InputField>() : nullptr;
  return field && field->IsFocused();
}

}  // namespace

Ref<Console> Console::Instance() { return instance; }

void Console::OnCreate() { instance = *this; }

void Console::OnFrame() {
  if (!AreDeveloperToolsAllowed()) return;
  if (!std::exchange(m_isOn, true)) {
    Log::Received() += {this, &Console::HandleLog};
    Tuning::Current();
  }
  ListenToKeys();
}

void Console::ListenToKeys() {
  const Input& input = Input::Current();
  if (input.WentDown(KeyCode::BackQuote) || TakeShake()) ConsoleView::ShowOrHide();
  if (IsTyping()) return;
  const float change = input.WentDown(KeyCode::Equals) ? 0.1f : input.WentDown(KeyCode::Minus) ? -0.1f : 0;
  if (change == 0) return;
  Clock::SetScale(std::max(Clock::Scale() + change, 0.0f));
  CinderLog::Log("Time.timeScale = {0}", Clock::Scale());
}

// True once for each shake of the device.
bool Console::TakeShake() {
  constexpr float Strong = 3;  // square of the acceleration; anything stronger is a shake
  const Vec3 acceleration = Input::Current().acceleration;
  const bool wasShaking = std::exchange(m_isShaking, glm::dot(acceleration, acceleration) > Strong);
  return m_isShaking && !wasShaking;
}

void Console::HandleLog(const LogRecord& record) {
  constexpr std::size_t Most = 5000;
  m_logs.push_back({Clock::Utc(), record});
  if (m_logs.size() > Most) m_logs.pop_front();
  LogsChanged.Raise();
  if (record.type != LogType::Exception || !ExceptionToLog) return;
  CinderLog::Log("Hook exeption log! Export immediately!");
  ExportToFile();
}

void Console::Clear() {
  m_logs.clear();
  LogsChanged.Raise();
}

std::filesystem::path Console::ExportToFile() const {
  const std::filesystem::path path = Folders::Data() / LocalTime("Logs_%-Hh%-Mm_%-d-%-m-%Y.txt");
  if (std::filesystem::exists(path)) {
    CinderLog::Log("File exist. Can't log");
    return {};
  }
  std::ostringstream text;
  text << LocalTime(LongDate) << "\nLog start\n";
  for (const auto& [time, record] : m_logs) {
    text << EnumName(record.type) << '\n'
         << record.text << '\n'
         << LocalTime(LongDate, time) << '\n'
         << record.stack << "\n\n";
  }
  text << "Log ended\n";
  if (!WriteFile(path, text.str())) return {};
  CinderLog::Log("Log path: {0}", path.string());
  return path;
}

static const Registered<Console> registered;

}  // namespace game
