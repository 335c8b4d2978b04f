#include "engine/render/WindowInput.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <string_view>
#include <utility>

#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"

namespace engine {

namespace {

// Turns a place in the window into pixels of the game. The window counts from its top, in units that may be larger than
// pixels.
Vec2 ToPixels(Uint32 windowId, float x, float y) {
  const Device& device = Device::Current();
  int width = device.screenWidth, height = device.screenHeight;
  if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
  return {x / float(width) * float(device.screenWidth), (1 - y / float(height)) * float(device.screenHeight)};
}

// The key by its place on an English keyboard: so with a Russian or French one the same fingers walk and change guns.
SDL_Keycode KeyOf(const SDL_Keysym& pressed) {
  constexpr std::string_view English = "abcdefghijklmnopqrstuvwxyz1234567890\r\x1B\b\t -=[]\\#;'`";  // in SDL's order
  const int place = pressed.scancode - SDL_SCANCODE_A;
  return place >= 0 && place < int(English.size()) ? English[std::size_t(place)] : pressed.sym;
}

void TakeKey(const SDL_KeyboardEvent& event) {
  const SDL_Keycode key = KeyOf(event.keysym);
  const bool isDown = event.state == SDL_PRESSED;
  if (isDown && key == SDLK_BACKSPACE) Input::Current().Type("\b");  // like letters it repeats while it is held
  if (isDown && key == SDLK_v && event.keysym.mod & KMOD_CTRL) Input::Current().Type(Window::Copied());
  if (event.repeat) return;
  static constexpr std::pair<SDL_Keycode, KeyCode> beyondLetters[] = {
      {SDLK_KP_ENTER, KeyCode::KeypadEnter},
      {SDLK_UP, KeyCode::Up},
      {SDLK_DOWN, KeyCode::Down},
      {SDLK_RIGHT, KeyCode::Right},
      {SDLK_LEFT, KeyCode::Left},
      {SDLK_LSHIFT, KeyCode::LeftShift},
      {SDLK_HOME, KeyCode::Home},
      {SDLK_END, KeyCode::End},
      {SDLK_PAGEUP, KeyCode::PageUp},
      {SDLK_PAGEDOWN, KeyCode::PageDown},
  };
  for (const auto& [windowKey, ours] : beyondLetters) {
    if (key == windowKey) Input::Current().Press(ours, isDown);
  }
  if (key > 0 && key < 128) Input::Current().Press(KeyCode(key), isDown);
}

void TakeButton(const SDL_MouseButtonEvent& event) {
  if (event.button > SDL_BUTTON_RIGHT) return;
  static constexpr MouseButton buttons[] = {MouseButton::Left, MouseButton::Middle, MouseButton::Right};
  Input::Current().Press(buttons[event.button - SDL_BUTTON_LEFT], event.state == SDL_PRESSED);
}

bool MayHaveMouse(SDL_Window* window) {
  if (!SDL_GetKeyboardFocus()) return false;
  if (SDL_GetRelativeMouseMode() || SDL_GetWindowMouseGrab(window)) return true;
  // While somebody moves this window, the desktop has the mouse. SDL would wait for it, up to 5 seconds, and then never
  // hold it again.
  return !(SDL_GetGlobalMouseState(nullptr, nullptr) & ~SDL_GetMouseState(nullptr, nullptr));
}

// Puts the mouse where it may lie unseen: a little above the window's middle. At its edge GNOME lets it slip onto the
// border, which clicks would then drag, and once F11 makes the window smaller it would lie beside it, or twice as far
// from the top.
void PlaceCursor(SDL_Window* window) {
  int width, height;
  SDL_GetWindowSize(window, &width, &height);
  SDL_ShowCursor(SDL_DISABLE);  // on Wayland, X11 windows can move only a hidden one
  SDL_WarpMouseInWindow(window, width / 2, height * 9 / 20);
  SDL_ShowCursor(SDL_ENABLE);
}

// Keeps a held mouse away from the screen's middle, however one turns: there Xfce's Alt+Tab opens its list of windows,
// and leads nowhere while a held mouse lies on it.
void KeepApart(SDL_Window* window, bool on) {
  if (on == bool(SDL_GetWindowMouseRect(window))) return;
  int left, top, width, height;
  SDL_GetWindowPosition(window, &left, &top);
  SDL_GetWindowSize(window, &width, &height);
  const SDL_Rect place{width / 8, height / 8, 1, 1};
  SDL_SetWindowMouseRect(window, on ? &place : nullptr);
  if (on) SDL_WarpMouseGlobal(left + place.x, top + place.y);
}

}  // namespace

// Our number for a finger: the lowest free one, kept until the finger is lifted.
int WindowInput::FingerOf(std::int64_t id) {
  if (const auto known = m_fingers.find(id); known != m_fingers.end()) return known->second;
  int number = 0;
  const auto isTaken = [&](const auto& finger) { return finger.second == number; };
  while (std::ranges::any_of(m_fingers, isTaken)) ++number;
  return m_fingers[id] = number;
}

void WindowInput::Take(const SDL_Event& event) {
  Input& input = Input::Current();
  const Vec2 screen(Device::Current().screenWidth, Device::Current().screenHeight);
  const Vec2 touch = Vec2(event.tfinger.x, 1 - event.tfinger.y) * screen;
  switch (event.type) {
    case SDL_MOUSEMOTION:
      if (m_isLocked && !SDL_GetRelativeMouseMode()) return;  // the mouse moves in another window
      m_mouse = m_isLocked ? m_mouse + Vec2(event.motion.xrel, -event.motion.yrel)
                           : ToPixels(event.motion.windowID, float(event.motion.x), float(event.motion.y));
      return input.MoveMouse(m_mouse);
    case SDL_MOUSEBUTTONDOWN:
      if (!m_fingers.empty()) return;  // while the mouse is held, the first finger presses it, too
      [[fallthrough]];
    case SDL_MOUSEBUTTONUP: return TakeButton(event.button);
    case SDL_MOUSEWHEEL: return input.Scroll({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_KEYDOWN:
    case SDL_KEYUP: return TakeKey(event.key);
    case SDL_TEXTINPUT: return input.Type(event.text.text);
    case SDL_FINGERDOWN: return input.Land(FingerOf(event.tfinger.fingerId), touch);
    case SDL_FINGERMOTION: return input.Move(FingerOf(event.tfinger.fingerId), touch);
    case SDL_FINGERUP:
      input.Lift(FingerOf(event.tfinger.fingerId));
      m_fingers.erase(event.tfinger.fingerId);
      return;
    default: return;
  }
}

void WindowInput::LetGo() {
  Input::Current().LetGo();
  m_fingers.clear();
}

void WindowInput::Synchronise(SDL_Window* window) {
  // Input methods, as for Vietnamese or Chinese, would keep the keys that one walks with.
  const bool isWriting = std::exchange(Input::Current().isWriting, false);
  if (isWriting != bool(SDL_IsTextInputActive())) isWriting ? SDL_StartTextInput() : SDL_StopTextInput();
  const Input& input = Input::Current();
  const bool wasLocked = std::exchange(m_isLocked, input.cursorLocked);
  const bool holds = input.cursorLocked && MayHaveMouse(window), isHeld = holds && wasLocked;
  const bool isAltHeld = SDL_GetModState() & KMOD_LALT;  // in case it is for Alt+Tab
  const bool fences = input.cursorFenced && !isAltHeld && MayHaveMouse(window);
  KeepApart(window, isHeld && isAltHeld);
  if (holds && !isHeld) PlaceCursor(window);  // it is there a frame later
  SDL_SetRelativeMouseMode(isHeld ? SDL_TRUE : SDL_FALSE);
  SDL_SetWindowMouseGrab(window, fences ? SDL_TRUE : SDL_FALSE);
  if (wasLocked && !m_isLocked) FindCursor(window);
}

// No event reports where the cursor is once it is given back, so this tells Input.
void WindowInput::FindCursor(SDL_Window* window) {
  int x, y;
  SDL_GetMouseState(&x, &y);
  Input::Current().MoveMouse(m_mouse = ToPixels(SDL_GetWindowID(window), float(x), float(y)));
}

}  // namespace engine
