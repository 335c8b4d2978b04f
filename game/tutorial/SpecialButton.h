#pragma once
#include <string>

#include "game/tutorial/SpecialWidget.h"

namespace game {

// The game's button: clicks aloud, and can be found by name.
class SpecialButton : public SpecialWidget<Button> {
 public:
  std::string TutorialName;

  void OnEnable() override;
  void OnDisable() override;
  void OnPointerClick(PointerEvent&) override;

  static void Fields(auto&& field) {
    SpecialWidget::Fields(field);
    field(Names<&SpecialButton::TutorialName>);
  }
};

struct SpecialToggle : SpecialWidget<Toggle> {};

}  // namespace game
