#pragma once
#include <string>
#include <string_view>

#include "engine/ui/Pointer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/input/StickMotion.h"

namespace engine {
class UiRect;
}

namespace game {

struct IConfigurableElement;
class UICanvasGroupBase;

// What moves the stick: the finger's way since it landed, its way in this frame, or its way from the stick's middle.
enum class JoysticMode { Offset, Delta, Fixed };

// The stick on the screen. The first finger that touches it moves it until that finger lifts.
class Joystick : public BaseGameObject,
                 public PointerDown,
                 public PointerDrag,
                 public PointerEndDrag,
                 public PointerUp,
                 public PointerExit {
 public:
  Vec2 CurrentInputNormalized() const;  // length up to 1
  bool ContainsPointer() const { return m_pointerId != Nobody; }
  int PointerId() const { return m_pointerId; }

  void ResetTouch();
  void ResetPointerId() { m_pointerId = Nobody; }  // lets go of the finger; the knob stays where it is
  void SetVisible(bool visible, bool forceNoTransition = false);

  float Radius() const;           // in units of a screen that is 1280 wide
  Vec2 FingerAt(Vec2 way) const;  // where a finger that landed in the middle has to go to push the stick `way`

  // What sticks tell, by the names of their axes. 0: no stick has an axis of that name.
  static float GetAxis(std::string_view name);
  static void SetAxis(std::string_view name, float value);
  static void RestAxis(std::string_view name) { SetAxis(name, 0); }

  static bool HasLeftSideTouches();
  static bool HasRightSideTouches();

  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override { ResetTouch(); }
  void OnDisable() override { ResetTouch(); }
  void OnLateFrame() override;

  void OnPointerDown(PointerEvent& pointer) override;
  void OnDrag(PointerEvent& pointer) override;
  void OnEndDrag(PointerEvent& pointer) override { Lift(pointer); }
  void OnPointerUp(PointerEvent& pointer) override { Lift(pointer); }
  void OnPointerExit(PointerEvent&) override;

  static void Fields(auto&& field) {
    using T = Joystick;
    field(Names<&T::m_background, &T::m_knob, &T::m_targetGroup, &T::m_confElement>, Optional);
    field("m_JoystickMode", &T::m_mode);
    field(Names<&T::m_genericData, &T::m_autoVisibility, &T::m_sensetivity, &T::m_dynamic, &T::m_useSettings,
                &T::m_minDragDelta, &T::m_horizontalAxisName, &T::m_verticalAxisName, &T::m_stopTouchOnPointerExit>);
  }

 private:
  static constexpr int Nobody = -1;

  bool HasGraphics() const { return m_background && m_knob; }
  bool IsOfAnother(const PointerEvent& pointer) const { return ContainsPointer() && pointer.id != m_pointerId; }
  void Lift(const PointerEvent& pointer) {
    if (!IsOfAnother(pointer)) ResetTouch();
  }
  bool Dynamic() const;
  Vec2 Home() const;
  bool HasLeftDeadZone(const PointerEvent& pointer) const;
  Vec2 Follow(const PointerEvent& pointer);
  void Rest();  // sets the input to 0, even under a finger
  void SettingsChnaged();

  Ref<UiRect> m_background, m_knob;
  Ref<UICanvasGroupBase> m_targetGroup;
  Ref<IConfigurableElement> m_confElement;
  JoysticMode m_mode = JoysticMode::Offset;
  Ref<JoystickContainer> m_genericData;
  bool m_autoVisibility = false;
  float m_sensetivity = 0.75f;
  bool m_dynamic = true;      // jumps to where the finger lands
  bool m_useSettings = true;  // the developers' setting DynamicJoystick counts instead of m_dynamic
  Vec2 m_minDragDelta{15};
  std::string m_horizontalAxisName = "Horizontal", m_verticalAxisName = "Vertical";
  bool m_stopTouchOnPointerExit = false;

  int m_pointerId = Nobody;
  bool m_dragging = false;  // the finger has left the dead zone around its start
  Vec2 m_beginDragPosition{0}, m_currentInput{0};
  Vec2 m_home{0};    // the background's first anchored position
  Vec2 m_middle{0};  // the background's first position on the screen
  std::uint64_t m_lastInputFrame = 0;
  StickMotion m_motion;
};

}  // namespace game
