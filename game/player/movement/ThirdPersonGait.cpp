#include "game/player/movement/ThirdPersonGait.h"

#include <cmath>

#include "engine/core/Engine.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/movement/PlayerMoveController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/IKAimController.h"
#include "game/session/room/PhotonTransformViewCustom.h"

namespace game {

void ThirdPersonGait::OnCreate() {
  m_player = Object().Find<IGamePlayerController>();
  m_mover = Object().Find<PlayerMoveController>();
  m_transformView = Object().Find<PhotonTransformViewCustom>();
  m_animation = m_player->AnimationSyncController();
  if (!m_animation) return;
  m_animation->GrenadeEntered += {this, [this] { m_isGrenadeActive = true; }};
  m_animation->GrenadeExited += {this, [this] { m_isGrenadeActive = false; }};
}

void ThirdPersonGait::Show() {
  if (!m_animation) return;
  if (m_player->IsStunned()) return m_animation->AnimateMovement(0, 0);
  m_animation->AnimateMovement(m_mover->TargetSpeedStraight(), m_mover->TargetSpeedSide());
  Look();
  if (m_mover->Grounded()) m_animation->FinishJumpTPS();
}

void ThirdPersonGait::Look() {
  const Ref<IKAimController> aim = m_player->IKAimController();
  if (!aim) return;
  const PlayerContainer& preset = *m_mover->playerContainer;
  const Vec2 look{m_transformView->HorizontalLookAngle, m_transformView->VerticalLookAngle};
  const bool hasTurned = std::abs(look.x - m_lastLook.x) > 1 || std::abs(look.y - m_lastLook.y) > 1;
  if (hasTurned) m_lastAngleChangeTime = Clock::Now();
  m_lastLook = look;

  if (!m_isGrenadeActive) {
    if (Clock::Now() - m_lastAngleChangeTime > preset.centerBodyLookAngleTimeout) {
      aim->CenterBodySmooth(preset.centerBodyLookAngleTimeoutSpeed);
    }
    constexpr float Running = 0.7f;
    const bool runs = m_mover->TargetSpeedStraight() > Running;
    if (runs) aim->SetWeightSmooth(0, /*centerBody=*/true, 1);
    if (!runs && !m_stoppedRunning) m_animation->TakeAim(1);
    m_stoppedRunning = !runs;
  }
  aim->RotateBodySmooth(look.x, look.y, 1);
  constexpr float Walking = 0.1f;
  if (std::abs(m_mover->TargetSpeedStraight()) > Walking) aim->CenterBodySmooth(preset.centerBodyMoveSpeed);
}

}  // namespace game
