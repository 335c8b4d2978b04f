#include "game/input/MobileInputController.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/ui/Pointer.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/ControllersManager.h"
#include "game/input/Joystick.h"

namespace game {
namespace {

Vec2 ScreenSize() { return {Device::Current().screenWidth, Device::Current().screenHeight}; }

bool IsOverUi(Vec2 position) {
  return std::ranges::any_of(PointerModule::Current().HitsAt(position),
                             [](const UiHit& hit) { return bool(hit.canvas); });
}

}  // namespace

MobileInputController::MobileInputController(Ref<InputSettingsContainer> settings) : m_settings(settings) {
  ControllersManager::Instance().Broadcaster().AddListener(BroadcasterEventCodes::LobbyPlayerInstantiated,
                                                           {this, &MobileInputController::OnLobbyPlayer});
}

Vec2 MobileInputController::MoveAxis() const {
  if (!m_stick) return Vec2(0);
  const Vec2 way = m_stick->CurrentInputNormalized();
  const float length = glm::length(way), deadZone = m_settings->mobileSettings.joystickDeathZone;
  return length > deadZone ? way / length * (length - deadZone) / (1 - deadZone) : Vec2(0);
}

void MobileInputController::Update() {
  for (const Touch& touch : Input::Current().Touches()) {
    if (m_finger == Nobody) {
      if (touch.phase != TouchPhase::Began || !IsHitInLookArea(touch.position, touch.finger)) continue;
      m_finger = touch.finger;
      m_lastPosition = touch.position;
      m_hasMoved = false;
    } else if (touch.finger == m_finger) {
      FollowFinger(touch.position);
      if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) ResetInput();
    }
  }
}

// The lower left quarter is the stick's.
bool MobileInputController::IsHitInLookArea(Vec2 position, int finger) const {
  const Vec2 middle = ScreenSize() * 0.5f;
  if (position.x < middle.x && position.y < middle.y) return false;
  return m_isGameUiActive && !(m_stick && m_stick->PointerId() == finger) && !IsOverUi(position);
}

void MobileInputController::FollowFinger(Vec2 position) {
  const Vec2 way = position - m_lastPosition;
  if (!m_hasMoved) {  // the jump with which a finger starts doesn't count
    if (way.x == 0 || way.y == 0) return;
    m_hasMoved = true;
  } else {
    const Vec2 screen = ScreenSize();
    const float sensitivity = m_settings->mobileSettings.cameraSensY;
    m_rotation = Vec3(-way.y / screen.y, way.x / screen.y, 0) * sensitivity;
  }
  m_lastPosition = position;
}

void MobileInputController::ResetInput() {
  m_finger = Nobody;
  m_rotation = Vec3(0);
}

}  // namespace game
