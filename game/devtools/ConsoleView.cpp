#include "game/devtools/ConsoleView.h"

#include <sstream>

#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "game/devtools/Console.h"
#include "game/devtools/DeveloperConsole.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/LogWriter.h"
#include "game/gui/widgets/scrolling/CarouselScroller.h"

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
  Log::SetEnabled(true);  // from the first time on: before, only errors are worth their time
  m_list->Init(0, [this](SceneObject& row, int index) { ShowLine(row, index); });
  Console::Instance()->LogsChanged += {this, [this] { m_isOutdated = true; }};
  m_collapse->changed += {this, [this](bool) { m_isOutdated = true; }};
  m_command->ended += {this, [this](const std::string&) {
                         const Input& input = Input::Current();
                         if (input.WentDown(KeyCode::Enter) || input.WentDown(KeyCode::KeypadEnter)) Command();
                       }};
}

void ConsoleView::OnFrame() {
  if (std::exchange(m_isOutdated, false)) ShowLogs();
}

// Stays at the newest line, unless one has scrolled up.
void ConsoleView::ShowLogs() {
  const Ref<ScrollView> scroll = m_list->Object().Find<ScrollView>();
  const bool wasAtEnd = scroll->Free().y <= 0 || scroll->Position().y <= 0;
  m_lines.clear();
  const Console::Message* last = nullptr;
  for (const Console::Message& message : Console::Instance()->Logs()) {
    const bool isRepeated = last && message.record.text == last->record.text;
    if (!isRepeated || !m_collapse->IsOn()) AddLines(message);
    last = &message;
  }
  m_list->SetCount(static_cast<int>(m_lines.size()));
  if (wasAtEnd) scroll->SetPosition({0, 0});
}

void ConsoleView::AddLines(const Console::Message& message) {
  std::istringstream text(message.record.text + "\n" + message.record.stack);
  double time = message.time;
  for (std::string line; std::getline(text, line);) {
    if (!line.empty()) m_lines.push_back({std::exchange(time, 0), line, ColorOf(message.record.type)});
  }
}

void ConsoleView::ShowLine(SceneObject& row, int index) const {
  const Line& line = m_lines[static_cast<std::size_t>(index)];
  const Ref<Text> text = row.Find<Text>();
  text->text = line.time > 0 ? LocalTime("%H:%M:%S  ", line.time) + line.text : line.text;
  text->color = line.color;
}

void ConsoleView::Clear() { Console::Instance()->Clear(); }
void ConsoleView::ExportToFile() { Console::Instance()->ExportToFile(); }

void ConsoleView::Command() {
  DeveloperConsole::Command(std::exchange(m_command->text, {}));
  m_command->Focus(true);
}

static const Registered<ConsoleView> registered;

}  // namespace game
