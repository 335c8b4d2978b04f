#pragma once
#include <string>

#include "game/gui/buttons/SpecialWidget.h"
#include "game/gui/widgets/Pool.h"

namespace game {

// The game's button: sounds when pressed, tells of long presses, and is found by name in ButtonsController.
class SpecialButton : public SpecialWidget<Button>, public IPoolable {
 public:
  std::string TutorialName;  // change it with SetButtonName
  bool HandlesLongPress = false;
  float LongPressTimeout = 1;  // seconds
  Event<> onLongPress;         // comes instead of a click

  void SetButtonName(std::string name) { TutorialName = std::move(name); }
  void AddBeforeClickListner(Delegate<> listener) { m_beforeClick += std::move(listener); }
  void RemoveBeforeClickListner(const Delegate<>& listener) { m_beforeClick -= listener; }

  void OnSpawn() override;
  void OnUnspawn() override;
  void OnStart() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnPointerExit(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override;

  static void Fields(auto&& field) {
    using T = SpecialButton;
    SpecialWidget::Fields(field);
    field(Names<&T::TutorialName, &T::HandlesLongPress, &T::LongPressTimeout, &T::onLongPress>);
  }

 private:
  Routine WaitForLongPress();

  Event<> m_beforeClick;
  RoutineHandle m_longPress;
  bool m_isHeld = false;  // this press was a long one, so no click follows
};

class SpecialToggle : public SpecialWidget<Toggle> {
 public:
  void Lock(bool locked, const Tracked& owner) override;  // also switches a locked toggle off

  void OnStart() override;
  void OnDestroy() override;
};

}  // namespace game
