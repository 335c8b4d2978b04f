#pragma once
#include <vector>

#include "engine/ui/Widgets.h"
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
  static void Fields(auto&& field) {
    using T = ConsoleView;
    GuiController::Fields(field);
    field(Names<&T::m_list, &T::m_collapse, &T::m_command, &T::Clear, &T::ExportToFile, &T::Command>);
  }

 private:
  void ShowLogs();
  void ShowLine(SceneObject& row, int index) const;

  Ref<CarouselVerticalScroller> m_list;
  Ref<Toggle> m_collapse;  // hides what repeats the line before
  Ref<InputField> m_command;
  std::vector<std::size_t> m_lines;  // places in the log
};

}  // namespace game
