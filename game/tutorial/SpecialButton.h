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

// Grey as long as it can't be pressed, where its template has a GreyOut.
void SetInteractable(Button&, bool interactable);

struct SpecialToggle : SpecialWidget<Toggle> {};

}  // namespace game
