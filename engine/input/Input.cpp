#include "engine/input/Input.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"

namespace engine {
namespace {

constexpr int MouseSource = 1 << 20, FirstTapSource = MouseSource + 1;  // higher than any real finger's number

bool IsOver(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }

}  // namespace

Input& Input::Current() {
  static Global<Input> input;
  return *input;
}

Input::Input() { Engine::Current().At(Phase::Input) += {this, &Input::BeginFrame}; }

const Touch* Input::FindTouch(int finger) const {
  auto found = std::ranges::find(m_touches, finger, &Touch::finger);
  return found == m_touches.end() ? nullptr : &*found;
}

void Input::Land(int source, Vec2 at) { m_steps.push_back({Step::Kind::Land, source, at}); }
void Input::Move(int source, Vec2 to) { m_steps.push_back({Step::Kind::Move, source, to}); }
void Input::Lift(int source) { m_steps.push_back({Step::Kind::Lift, source}); }
void Input::Cancel(int source) { m_steps.push_back({Step::Kind::Cancel, source}); }

void Input::Tap(Vec2 at) {
  const int source = FirstTapSource + m_taps++ % 1000;
  Land(source, at);
  Lift(source);
}

void Input::MoveMouse(Vec2 to) {
  if (!IsFinite(to)) return;
  m_nextMouse = to;
  if (m_mouseDown) Move(MouseSource, to);
}

void Input::Press(MouseButton button, bool down) {
  m_nextButtons.Press(int(button), down);
  if (button != MouseButton::Left) return;
  m_mouseDown = down;
  if (!down) Lift(MouseSource);
  if (down && mouseTouches) Land(MouseSource, m_nextMouse);
}

void Input::Scroll(Vec2 by) {
  if (IsFinite(by)) m_nextScroll += by;
}

void Input::Press(KeyCode key, bool down) { m_nextKeys.Press(int(key), down); }
void Input::Type(std::string_view utf8) { m_nextTyped += utf8; }

void Input::LetGo() {
  std::set<int> fingers(m_sources.begin(), m_sources.end());
  for (const Step& step : m_steps) fingers.insert(step.source);
  for (const int source : fingers) Cancel(source);
  m_nextKeys.LetGo();
  m_nextButtons.LetGo();
  m_mouseDown = false;
}

void Input::Switches::LetGo() {
  up.merge(held);
  held.clear();
}

void Input::Switches::Press(int which, bool isDown) {
  const bool changes = isDown ? held.insert(which).second : held.erase(which) > 0;
  if (changes) (isDown ? down : up).insert(which);
}

void Input::BeginFrame() {
  TakeTouches();
  if (touchesMoveMouse) {
    FollowTouch();
  } else if (!m_mouseDown) {  // lifts the button if a finger pressed it before touchesMoveMouse went off
    m_nextButtons.Press(int(MouseButton::Left), false);
  }
  m_mouse = m_nextMouse;
  m_scroll = std::exchange(m_nextScroll, Vec2{0});
  m_typed = std::exchange(m_nextTyped, {});
  for (auto [now, next] : {std::pair{&m_keys, &m_nextKeys}, std::pair{&m_buttons, &m_nextButtons}}) {
    *now = *next;
    next->down.clear();
    next->up.clear();
  }
}

void Input::TakeTouches() {
  for (std::size_t i = m_touches.size(); i-- > 0;) {
    if (IsOver(m_touches[i])) {
      m_touches.erase(m_touches.begin() + i);
      m_sources.erase(m_sources.begin() + i);
    } else {
      m_touches[i].phase = TouchPhase::Stationary;
      m_touches[i].delta = Vec2{0};
    }
  }
  std::set<int> late;
  std::vector<Step> rest;
  for (const Step& step : std::exchange(m_steps, {})) {
    if (!late.contains(step.source) && Take(step)) continue;
    late.insert(step.source);
    rest.push_back(step);
  }
  m_steps = std::move(rest);
}

bool Input::Take(const Step& step) {
  if (!IsFinite(step.at)) return true;
  const auto known = std::ranges::find(m_sources, step.source);
  if (known == m_sources.end()) {
    if (step.kind != Step::Kind::Land) return true;
    int finger = 0;
    while (FindTouch(finger)) ++finger;
    m_touches.push_back({.finger = finger, .position = step.at});
    m_sources.push_back(step.source);
    return true;
  }
  Touch& touch = m_touches[known - m_sources.begin()];
  if (touch.phase == TouchPhase::Began || IsOver(touch)) return false;
  if (step.kind == Step::Kind::Lift || step.kind == Step::Kind::Cancel) {
    touch.phase = step.kind == Step::Kind::Lift ? TouchPhase::Ended : TouchPhase::Canceled;
  } else if (step.at != touch.position) {
    touch.phase = TouchPhase::Moved;
    touch.delta += step.at - touch.position;
    touch.position = step.at;
  }
  return true;
}

void Input::FollowTouch() {
  for (std::size_t i = 0; i < m_touches.size(); ++i) {
    const Touch& touch = m_touches[i];
    if (touch.finger != 0 || m_sources[i] == MouseSource) continue;
    m_nextMouse = touch.position;
    if (touch.phase == TouchPhase::Began) m_nextButtons.Press(int(MouseButton::Left), true);
    if (IsOver(touch)) m_nextButtons.Press(int(MouseButton::Left), false);
  }
}

}  // namespace engine
