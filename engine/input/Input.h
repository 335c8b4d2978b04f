#pragma once
#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

enum class TouchPhase : std::uint8_t { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int finger = 0;  // the lowest free number when it lands; not its place in Touches()
  TouchPhase phase = TouchPhase::Began;
  Vec2 position{0}, delta{0};  // pixels, y up; delta: movement since the last frame
};

// A key that isn't listed here is named by its character on an English keyboard: KeyCode{'p'}.
enum class KeyCode : int {
  Backspace = 8,
  Tab = 9,
  Enter = 13,
  Escape = 27,
  Minus = 45,
  Equals = 61,
  BackQuote = 96,
  KeypadEnter = 271,
  Up = 273,
  Down = 274,
  Right = 275,
  Left = 276,
  Home = 278,
  End = 279,
  PageUp = 280,
  PageDown = 281,
  LeftShift = 304
};

enum class MouseButton { Left, Right, Middle };

// What fingers, mouse and keys did since the last frame; it changes in the Input phase only.
class Input {
 public:
  static Input& Current();

  std::span<const Touch> Touches() const { return m_touches; }  // in order of landing; a lifted one stays for one frame
  const Touch* FindTouch(int finger) const;                     // null: there is no such touch

  bool Held(KeyCode key) const { return m_keys.held.contains(int(key)); }
  bool WentDown(KeyCode key) const { return m_keys.down.contains(int(key)); }
  bool WentUp(KeyCode key) const { return m_keys.up.contains(int(key)); }
  bool Held(MouseButton button) const { return m_buttons.held.contains(int(button)); }
  bool WentDown(MouseButton button) const { return m_buttons.down.contains(int(button)); }
  bool WentUp(MouseButton button) const { return m_buttons.up.contains(int(button)); }
  Vec2 MousePosition() const { return m_mouse; }
  Vec2 MouseScroll() const { return m_scroll; }
  std::string_view Typed() const { return m_typed; }  // since the last frame; "\b" takes a letter back

  Vec3 acceleration{0};          // of the device; only tests set it
  bool touchesMoveMouse = true;  // finger 0 also acts as the mouse and its left button
  bool mouseTouches = true;      // the held left mouse button also acts as a finger
  bool cursorLocked = false;     // the window hides the mouse and keeps it inside
  bool cursorFenced = false;     // the window shows the mouse, but keeps it inside
  bool isWriting = false;        // a field that takes letters sets it in each frame

  // The window and tests call these at any time; they take effect with the next frame. `source` is the caller's own
  // number for a finger. A finger that lands and is lifted within one frame is lifted one frame later, so that no tap
  // gets lost.
  void Land(int source, Vec2 at);
  void Move(int source, Vec2 to);
  void Lift(int source);
  void Cancel(int source);
  void Tap(Vec2 at);
  void MoveMouse(Vec2 to);
  void Press(MouseButton button, bool down);
  void Scroll(Vec2 by);
  void Press(KeyCode key, bool down);
  void Type(std::string_view utf8);
  void LetGo();  // cancels touches, lifts keys and buttons: for when the window won't hear that they are lifted

  Input();

 private:
  struct Step {
    enum class Kind { Land, Move, Lift, Cancel } kind;
    int source;
    Vec2 at{0};
  };
  struct Switches {
    std::set<int> held, down, up;
    void Press(int which, bool isDown);
    void LetGo();
  };

  void BeginFrame();
  void TakeTouches();
  bool Take(const Step& step);  // false: the step has to wait for the next frame
  void FollowTouch();

  std::vector<Step> m_steps;
  std::vector<Touch> m_touches;
  std::vector<int> m_sources;  // callers' numbers for m_touches, in the same order
  int m_taps = 0;
  Switches m_keys, m_buttons, m_nextKeys, m_nextButtons;
  Vec2 m_mouse{0}, m_scroll{0}, m_nextMouse{0}, m_nextScroll{0};
  std::string m_typed, m_nextTyped;
  bool m_mouseDown = false;  // the mouse's own left button, not a finger that acts as the mouse
};

}  // namespace engine
