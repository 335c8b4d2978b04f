#include "game/input/KeyFingers.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Widgets.h"
#include "game/input/Joystick.h"

namespace game {
namespace {

constexpr int StickFinger = 1000;  // a number that no finger on a screen has

struct Key {
  char letter;
  Vec2 way;
};
constexpr Key Keys[] = {{'w', {0, 1}}, {'a', {-1, 0}}, {'s', {0, -1}}, {'d', {1, 0}}};

}  // namespace

Vec2 KeyFingers::Way() {
  if (SelectedObject() && SelectedObject()->Find<InputField>()) return Vec2(0);  // somebody is writing
  Vec2 way(0);
  for (const Key& key : Keys) {
    if (Input::Current().Held(KeyCode{key.letter})) way += key.way;
  }
  return way == Vec2(0) ? way : glm::normalize(way);
}

void KeyFingers::OnFrame() {
  const Vec2 way = Input::Current().cursorLocked ? Vec2(0) : Way();  // locked: DesktopInputController reads the keys
  if (m_isDown && (way == Vec2(0) || !m_stick || !m_stick->IsActiveAndEnabled())) {
    Input::Current().Lift(StickFinger);
    m_isDown = false;
  } else if (way != Vec2(0)) {
    if (!m_isDown) Land();
    if (m_isDown) Push(way);
  }
}

void KeyFingers::Land() {
  m_stick = Scenes::Find<Joystick>();
  if (!m_stick) return;
  m_finger = m_stick->FingerAt(Vec2(0));
  // Puts no finger down while a dialog covers the stick: the finger would press the dialog.
  const std::vector<UiHit> hits = PointerModule::Current().HitsAt(m_finger);
  m_isDown = !hits.empty() && hits.front().object->IsAtOrBelow(m_stick->Object());
  if (m_isDown) Input::Current().Land(StickFinger, m_finger);
}

// Moves the finger as quickly as a thumb, but over three frames at least.
void KeyFingers::Push(Vec2 way) {
  constexpr float Seconds = 0.05f;  // from the middle to the rim
  constexpr float MostInAFrame = 0.34f;
  const float reach = glm::distance(m_stick->FingerAt(way), m_stick->FingerAt(Vec2(0)));
  const Vec3 target(m_stick->FingerAt(way), 0);
  m_finger =
      Vec2(MoveTowards(Vec3(m_finger, 0), target, reach * std::min(Clock::RealFrameTime() / Seconds, MostInAFrame)));
  Input::Current().Move(StickFinger, m_finger);
  m_stick->SetVisible(false);  // no thumb is on it
}

static const Registered<KeyFingers> registered;

}  // namespace game
