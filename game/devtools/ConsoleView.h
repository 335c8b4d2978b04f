#pragma once
#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/devtools/Console.h"
#include "game/gui/GuiController.h"

namespace game {

struct CarouselVerticalScroller;

// The engine's log, and a line for commands.
class ConsoleView final : public GuiController {
 public:
  static void ShowOrHide();
  void Clear();
  void ExportToFile();
  void Command();  // what is typed

  void OnStart() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = ConsoleView;
    GuiController::Fields(field);
    field(Names<&T::m_list, &T::m_collapse, &T::m_command, &T::Clear, &T::ExportToFile, &T::Command>);
  }

 private:
  struct Line {
    double time;  // of the message that begins with it; 0: it goes on
    std::string text;
    Color color;
  };
  void ShowLogs();
  void AddLines(const Console::Message& message);
  void ShowLine(SceneObject& row, int index) const;

  Ref<CarouselVerticalScroller> m_list;
  Ref<Toggle> m_collapse;  // hides what repeats the line before
  Ref<InputField> m_command;
  std::vector<Line> m_lines;  // of the log; a message may have several
  bool m_isOutdated = true;
};

}  // namespace game
