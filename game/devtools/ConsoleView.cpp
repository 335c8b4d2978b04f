#include "game/devtools/ConsoleView.h"

#include <algorithm>
#include <sstream>

#include "engine/core/PlainText.h"
#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "game/devtools/Console.h"
#include "game/devtools/DeveloperConsole.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/LogWriter.h"

namespace game {
namespace {

Color ColorOf(LogType type) {
  if (type == LogType::Error || type == LogType::Exception) return {1, 0.35f, 0.3f, 1};
  return type == LogType::Warning ? Color{1, 0.9f, 0.3f, 1} : Color{};
}

}  // namespace

void ConsoleView::ShowOrHide() {
  const Ref<IGuiManager> gui = TheGame::ioc().getClass<IGuiManager>();
  if (const Ref<ConsoleView> open = gui->TryGet<ConsoleView>()) return open->Close();
  gui->Show<ConsoleView>();
}

void ConsoleView::OnStart() {
  Log::SetEnabled(true);  // the log is complete from the first opening on; before, it has only errors
  m_lines.emplace(*m_list, [](SceneObject& row, const Line& line) {
    const Ref<Text> text = row.Find<Text>();
    text->text = line.time > 0 ? LocalTime("%H:%M:%S  ", line.time) + line.text : line.text;
    text->color = line.color;
  });
  m_lines->Init({});
  ShowLogs();
  Console::Instance()->LogsChanged += {this, &ConsoleView::OnLogsChanged};
  m_collapse->changed += {this, &ConsoleView::ShowLogs};
  m_command->ended += By(this, [this](const std::string&) {
    const Input& input = Input::Current();
    if (input.WentDown(KeyCode::Enter) || input.WentDown(KeyCode::KeypadEnter)) Command();
  });
}

std::vector<ConsoleView::Line> ConsoleView::LinesOf(const Console::Message& message) {
  std::vector<Line> lines;
  std::istringstream text(message.record.text + "\n" + message.record.stack);
  double time = message.time;
  constexpr std::size_t Most = 90;  // characters that fit into a row on a phone; longer lines go on in the next row
  for (std::string line; std::getline(text, line);) {
    for (std::u32string rest = FromUtf8(line); !rest.empty();) {
      const std::size_t blank = rest.size() > Most ? rest.rfind(U' ', Most) : rest.npos;
      const std::u32string part = rest.substr(0, std::min(blank, Most));
      lines.push_back({std::exchange(time, 0), ToUtf8(part), ColorOf(message.record.type)});
      rest.erase(0, blank == rest.npos ? part.size() : blank + 1);
    }
  }
  return lines;
}

bool ConsoleView::IsShown(std::size_t message) const {
  const auto& logs = Console::Instance()->Logs();
  return !m_collapse->IsOn() || message == 0 || logs[message].record.text != logs[message - 1].record.text;
}

void ConsoleView::ShowLogs() {
  const auto& logs = Console::Instance()->Logs();
  std::deque<Line> lines;
  for (std::size_t i = 0; i < logs.size(); ++i) {
    if (!IsShown(i)) continue;
    for (Line& line : LinesOf(logs[i])) lines.push_front(std::move(line));
  }
  m_lines->UpdateDataHistory(std::move(lines));
}

void ConsoleView::OnLogsChanged() {
  const auto& logs = Console::Instance()->Logs();
  if (logs.empty()) return ShowLogs();
  if (!IsShown(logs.size() - 1)) return;
  for (Line& line : LinesOf(logs.back())) m_lines->InsertNewMessage(std::move(line));
}

void ConsoleView::Clear() { Console::Instance()->Clear(); }
void ConsoleView::ExportToFile() { Console::Instance()->ExportToFile(); }

void ConsoleView::Command() {
  DeveloperConsole::Command(std::exchange(m_command->text, {}));
  m_command->Focus(true);
}

static const Registered<ConsoleView> registered;

}  // namespace game
