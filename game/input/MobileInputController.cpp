#include "game/input/MobileInputController.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiRect.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/Joystick.h"
#include "game/input/UIButtonController.h"
#include "game/session/room/RoomEvents.h"

namespace game {
namespace {

Vec2 ScreenSize() { return {Device::Current().screenWidth, Device::Current().screenHeight}; }

bool IsOverUi(Vec2 position) {
  return std::ranges::any_of(PointerModule::Current().HitsAt(position),
                             [](const UiHit& hit) { return bool(hit.canvas); });
}

bool HasLifted(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }

// Null if the finger has lifted.
const Touch* FindResting(int finger) {
  const Touch* touch = Input::Current().FindTouch(finger);
  return touch && !HasLifted(*touch) ? touch : nullptr;
}

// Whether the position is on the button, even if the button takes no touches now.
bool IsOn(const Ref<UIButtonController>& button, Vec2 position) {
  const Ref<Graphic> face = button ? button->Object().Find<Graphic>() : nullptr;
  if (!face || !face->IsActiveAndEnabled()) return false;
  const UiRect& rect = *RectOf(button->Object());
  return rect.Contains(position) && face->IsTouchedAt(*rect.ToLocal(position));
}

}  // namespace

MobileInputController::MobileInputController(Ref<InputSettingsContainer> settings) : m_settings(settings) {
  Broadcaster::On<LobbyPlayerInstantiated>() += {this, &MobileInputController::OnLobbyPlayer};
}

void MobileInputController::InsertUIControls(const UIControlsContainer& controls) {
  m_stick = controls.joystick;
  for (const Touch& touch : Input::Current().Touches()) m_waiting.push_back(touch.finger);
}

void MobileInputController::InsertUIControls(const UIBattleControllsContainer& controls) {
  InsertUIControls(static_cast<const UIControlsContainer&>(controls));
  m_isBattle = true;
  m_buttonFire = controls.buttonFire;
  m_buttonMelle = controls.buttonMelle;
  m_held = {controls.buttonFire, controls.buttonFire2, controls.buttonZoom, controls.buttonGrenade};
}

Vec2 MobileInputController::MoveAxis() const {
  if (!m_stick) return Vec2(0);
  const Vec2 way = m_stick->CurrentInputNormalized();
  const float length = glm::length(way), deadZone = m_settings->mobileSettings.joystickDeathZone;
  return length > deadZone ? way / length * (length - deadZone) / (1 - deadZone) : Vec2(0);
}

void MobileInputController::Update() {
  for (const Touch& touch : Input::Current().Touches()) {
    if (touch.phase == TouchPhase::Began) {
      m_isGameUiActive ? Land(touch) : m_waiting.push_back(touch.finger);
    } else if (touch.finger == m_finger) {
      FollowFinger(touch.position);
    }
    if (HasLifted(touch)) std::erase_if(m_looking, [&](const Looking& each) { return each.finger == touch.finger; });
  }
  TakeWaiting();
  ChooseFinger();
  PressEarly();
  if (m_isBattle) CheckDoubleTap();
}

void MobileInputController::Land(const Touch& touch) {
  const Ref<UIButtonController> early = LandsEarlyOn(touch.position, touch.finger);
  if (early) m_early.push_back({touch.finger, early});
  if (IsHitInLookArea(touch.position, touch.finger))
    m_looking.push_back({touch.finger, early || IsOverUi(touch.position)});
}

bool MobileInputController::IsOnStick(int finger) const { return m_stick && m_stick->PointerId() == finger; }

// Buttons take no touches while they would do nothing, as during a change of guns. Gives the button under
// a finger that lands meanwhile, or null.
Ref<UIButtonController> MobileInputController::LandsEarlyOn(Vec2 position, int finger) const {
  const bool isTaken = PointerModule::Current().IsOverUi(finger) && !IsOnStick(finger);
  if (isTaken) return nullptr;
  const auto button = std::ranges::find_if(m_held, [&](const auto& each) { return IsOn(each, position); });
  return button == m_held.end() ? nullptr : *button;
}

// Once a button takes touches again, presses it for a thumb that already rests on it.
void MobileInputController::PressEarly() {
  if (!m_isGameUiActive) m_early.clear();
  PointerModule& pointers = PointerModule::Current();
  std::erase_if(m_early, [&](const Early& each) {
    const Touch* touch = FindResting(each.finger);
    const bool rests = touch && IsOn(each.button, touch->position);
    return !rests || pointers.Pointer(each.finger).dragging;  // dragging: the finger pushes the stick by now
  });
  const auto ready = std::ranges::find_if(m_early, [&](const Early& each) {
    return pointers.Pointer(each.finger).hit.object.Get() == &each.button->Object();
  });
  if (ready == m_early.end()) return;
  const int finger = ready->finger;
  m_early.erase(ready);
  pointers.PressAgain(finger);
}

// Once the controls are shown, fingers that landed before needn't lift to walk and look around.
void MobileInputController::TakeWaiting() {
  PointerModule& pointers = PointerModule::Current();
  // While the left button is held, the waiting finger is the mouse. It isn't taken: in a battle the mouse turns the
  // view without any button.
  const bool isMouse = Input::Current().Held(MouseButton::Left);
  std::erase_if(m_waiting, [&](int finger) {
    const Touch* touch = FindResting(finger);
    if (!touch || !m_isGameUiActive || isMouse) return !touch;
    const bool looks = IsHitInLookArea(touch->position, finger);
    if (looks) m_looking.push_back({finger, IsOverUi(touch->position)});
    const bool walks = m_stick && pointers.Pointer(finger).hit.object.Get() == &m_stick->Object();
    if (walks) pointers.PressAgain(finger);
    return looks || walks;
  });
}

// Chooses the finger that turns the view: the first that landed beside all buttons, else the first that landed on one.
// While the controls are hidden, no finger turns the view. Those that stay down can do so again afterwards.
void MobileInputController::ChooseFinger() {
  const auto next = std::ranges::min_element(m_looking, {}, &Looking::isOnButton);
  const int finger = next == m_looking.end() || !m_isGameUiActive ? Nobody : next->finger;
  if (finger == m_finger) return;
  m_rotation = m_rotationNormal = Vec3(0);
  m_isDraging = m_hasMoved = false;
  m_finger = finger;
  if (const Touch* touch = Input::Current().FindTouch(finger)) m_lastPosition = touch->position;
}

// Whether a finger that lands at `position` may turn the view. The lower left quarter is for the stick.
bool MobileInputController::IsHitInLookArea(Vec2 position, int finger) const {
  const Vec2 middle = ScreenSize() * 0.5f;
  if (position.x < middle.x && position.y < middle.y) return false;
  return !IsOnStick(finger) && IsFree(position);
}

bool MobileInputController::IsFree(Vec2 position) const {
  if (!m_isBattle) return !IsOverUi(position);
  return std::ranges::none_of(PointerModule::Current().HitsAt(position), [this](const UiHit& hit) {
    const Ref<UIButtonController> button = hit.object->Find<UIButtonController>();
    return button && (button == m_buttonFire || button == m_buttonMelle);
  });
}

void MobileInputController::FollowFinger(Vec2 position) {
  const Vec2 way = position - m_lastPosition;
  if (!m_hasMoved) {  // a finger starts with a jump, which doesn't turn the view
    if (way == Vec2(0)) return;
    m_hasMoved = true;
  } else {
    const Vec3 rotation = RotationBy(way, Vec2(m_settings->mobileSettings.cameraSensY));
    const Vec3 change = rotation - m_rotation;
    m_rotation = rotation;
    m_rotationNormal = Normalized({way.x, -way.y, 0});
    m_rotationSpeed = glm::dot(change, change);
    m_isDraging = glm::length(way) >= m_settings->mobileSettings.dragingThreshold;
  }
  m_lastPosition = position;
}

Vec3 MobileInputController::RotationBy(Vec2 pixels, Vec2 sensitivity) {
  const Vec2 turn = pixels / ScreenSize().y * sensitivity;
  return {-turn.y, turn.x, 0};
}

void MobileInputController::CheckDoubleTap() {
  constexpr double MostSeconds = 0.1;
  constexpr float MostMoved = 10;  // pixels
  const auto touches = Input::Current().Touches();
  const auto ended = std::ranges::find(touches, TouchPhase::Ended, &Touch::phase);
  if (touches.size() == 2 && ended != touches.end()) {
    if (++m_tapCount == 1) {
      m_tapsUntil = Clock::Now() + MostSeconds;
    } else if (Clock::Now() <= m_tapsUntil && glm::length(ended->delta) <= MostMoved && !IsOverUi(ended->position)) {
      m_tapCount = 0;
      TackleAction.Raise();
    }
  }
  if (Clock::Now() > m_tapsUntil) m_tapCount = 0;
}

void MobileInputController::ResetInput() {
  m_looking.clear();
  m_waiting.clear();
  m_early.clear();
  m_finger = Nobody;
  m_rotation = m_rotationNormal = Vec3(0);
  m_isDraging = false;
}

}  // namespace game
