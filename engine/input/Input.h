#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

// What the hands did since the last frame. One thread; filled in the Input phase.
enum class TouchPhase : std::uint8_t { Began, Moved, Stationary, Ended, Canceled };
struct Touch {
  int finger = 0;  // lowest free number when it lands; never a place in the list
  TouchPhase phase = TouchPhase::Began;
  Vec2 position{0}, delta{0};  // pixels, y up; delta: movement since the last frame
};
enum class KeyCode : int {
  Backspace = 8,
  Enter = 13,
  Escape = 27,
  Minus = 45,
  Equals = 61,
  BackQuote = 96,
  KeypadEnter = 271
};  // or KeyCode{'p'}
enum class MouseButton { Left, Right, Middle };

class Input {
 public:
  static Input& Current();
  std::span<const Touch> Touches() const;    // in order of landing; a lifted one stays listed for one frame as Ended
  const Touch* FindTouch(int finger) const;  // null: none such
  bool Held(KeyCode) const;
  bool WentDown(KeyCode) const;
  bool WentUp(KeyCode) const;
  bool Held(MouseButton) const;
  bool WentDown(MouseButton) const;
  bool WentUp(MouseButton) const;
  Vec2 MousePosition() const;
  Vec2 MouseScroll() const;
  std::string_view Typed() const;  // text typed since the last frame
  Vec3 acceleration{0};            // of the device; only tests set it
  bool touchesMoveMouse = true;    // finger 0 also acts as the mouse and its left button; switches it off
  bool mouseTouches = true;        // the held left mouse button is also a finger: how a desktop plays
  std::string clipboard;
  bool cursorLocked = false;  // the window keeps the system's equal to them

  // Feeding: the window and tests call these at any time; they count from the next frame.
  void Land(int finger, Vec2 at);
  void Move(int finger, Vec2 to);
  void Lift(int finger);
  void Cancel(int finger);
  void Tap(Vec2 at);  // lands next frame, lifts the frame after
  void MoveMouse(Vec2 to);
  void Press(MouseButton, bool down);
  void Scroll(Vec2 by);
  void Press(KeyCode, bool down);
  void Type(std::string_view utf8);
};

}  // namespace engine
