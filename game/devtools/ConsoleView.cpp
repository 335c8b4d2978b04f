#include "game/devtools/ConsoleView.h"

#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "game/devtools/Console.h"
#include "game/devtools/DeveloperConsole.h"
#include "game/foundation/TheGame.h"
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
  Console::Instance()->LogsChanged += {this, &ConsoleView::ShowLogs};
  m_collapse->changed += {this, &ConsoleView::ShowLogs};
  m_command->ended += {this, [this](const std::string&) {
                         const Input& input = Input::Current();
                         if (input.WentDown(KeyCode::Enter) || input.WentDown(KeyCode::KeypadEnter)) Command();
                       }};
  ShowLogs();
}

// Stays at the newest line, if that was seen.
void ConsoleView::ShowLogs() {
  const auto& logs = Console::Instance()->Logs();
  const Ref<ScrollView> scroll = m_list->Object().Find<ScrollView>();
  const bool wasAtEnd = m_lines.empty() || scroll->Position().y <= 0;
  m_lines.clear();
  for (std::size_t i = 0; i < logs.size(); ++i) {
    const bool isRepeated = i > 0 && logs[i].record.text == logs[i - 1].record.text;
    if (!isRepeated || !m_collapse->IsOn()) m_lines.push_back(i);
  }
  m_list->SetCount(static_cast<int>(m_lines.size()));
  if (wasAtEnd) scroll->SetPosition({0, 0});
}

void ConsoleView::ShowLine(SceneObject& row, int index) const {
  const LogRecord& record = Console::Instance()->Logs()[m_lines[static_cast<std::size_t>(index)]].record;
  const Ref<Text> text = row.Find<Text>();
  text->text = record.stack.empty() ? record.text : record.text + "\n" + record.stack;
  text->color = ColorOf(record.type);
}

void ConsoleView::Clear() { Console::Instance()->Clear(); }
void ConsoleView::ExportToFile() { Console::Instance()->ExportToFile(); }

void ConsoleView::Command() {
  DeveloperConsole::Command(std::exchange(m_command->text, {}));
  m_command->Focus(true);
}

static const Registered<ConsoleView> registered;

}  // namespace game
