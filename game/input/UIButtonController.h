#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/input/ExtendedEvents.h"

namespace game {

// A button of the battle, under a thumb or a key. Some buttons report a press only after a moment: a finger that slides
// meanwhile only looks around.
class UIButtonController final : public TriggerGameObject {
 public:
  Event<> eventStartClick;  // once for each press
  Event<bool> eventPress;   // true: held; false: let go
  bool IsPressed() const { return m_isPressed; }
  void SetActiveButton(bool active) { Object().SetActive(active); }

  // Called for keys, whose press always counts at once. A hidden button can't be pressed.
  void Press();
  void Release();

  void OnPointerDown(PointerEvent& pointer) override;
  void OnPointerUp(PointerEvent& pointer) override;
  void OnFrame() override;
  void OnDisable() override { Release(); }

  static void Fields(auto&& field) {
    using T = UIButtonController;
    field(Names<&T::m_instantPress, &T::m_waitTime, &T::m_maxDragDistance, &T::m_useFixedDragThreshold>);
  }

 private:
  static constexpr int Nobody = -1;
  void Tell();
  float Tolerance() const;

  bool m_instantPress = true;
  float m_waitTime = 0.08f;
  // A press becomes a drag once the squares of the finger's steps, in pixels, add up to more than this.
  float m_maxDragDistance = 10;
  bool m_useFixedDragThreshold = true;  // false: the limit is the square of a hundredth of the screen's height

  bool m_isPressed = false;
  bool m_isDecided = true;     // this press has raised its events, or was a drag
  int m_finger = Nobody;       // the finger that pressed it
  std::vector<int> m_resting;  // all fingers on the button; it is held until the last one lifts
  float m_heldFor = 0, m_dragged = 0;
};

}  // namespace game
