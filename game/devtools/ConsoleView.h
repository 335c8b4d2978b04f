#pragma once
#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/devtools/Console.h"
#include "game/gui/GuiController.h"
#include "game/gui/widgets/scrolling/Carousel.h"

namespace game {

// The engine's log, and a line for commands.
class ConsoleView final : public GuiController {
 public:
  static void ShowOrHide();
  void Clear();
  void ExportToFile();
  void Command();  // runs what is typed

  void OnStart() override;
  static void Fields(auto&& field) {
    using T = ConsoleView;
    GuiController::Fields(field);
    field(Names<&T::m_list, &T::m_collapse, &T::m_command, &T::Clear, &T::ExportToFile, &T::Command>);
  }

 private:
  struct Line {
    double time;  // when the message was logged, to be shown in its first line; 0: a later line
    std::string text;
    Color color;
  };
  static std::vector<Line> LinesOf(const Console::Message&);
  bool IsShown(std::size_t message) const;
  void ShowLogs();
  void OnLogsChanged();

  Ref<CarouselChatScroller> m_list;
  std::optional<ChatCarousel<Line>> m_lines;
  Ref<Toggle> m_collapse;  // hides messages that repeat the previous one
  Ref<InputField> m_command;
};

}  // namespace game
