/*
 * Starts and stops the particles of one effect, which begins each time from the place and scale it
 * was created with; the jump pad variant also moves a shader value between 0 and 1, frame by
 * frame.
 */
#include "game/presentation/PlayerEffectModel.h"

#include "engine/core/Engine.h"
#include "engine/render/ParticleSystem.h"

namespace game {

void PlayerEffectModel::OnCreate() {
  m_position = Object().LocalPosition();
  m_scale = Object().LocalScale();
}

void PlayerEffectModel::ResetPosition() {
  Object().SetLocalPosition(m_position);
  Object().SetLocalScale(m_scale);
}

void PlayerEffectModel::Play() {
  ResetPosition();
  if (m_particle) m_particle->Play();
}

void PlayerEffectModel::Stop() {
  if (m_particle) m_particle->Stop();
}

void JumpPadEffectModule::Play() {
  PlayerEffectModel::Play();
  Fade(0, 1, m_startSpeed);
}

void JumpPadEffectModule::Stop() {
  PlayerEffectModel::Stop();
  Fade(1, 0, m_stopSpeed);
}

void JumpPadEffectModule::StopCurrentTransition() { m_currentTransition.Stop(); }

void JumpPadEffectModule::Fade(float from, float to, float speed) {
  // The old routine must end first, or two of them would write the same value in turn.
  StopCurrentTransition();
  m_currentTransition = StartRoutine(Transition(from, to, speed));
}

Routine JumpPadEffectModule::Transition(float from, float to, float speed) {
  // Asks for the particles again in each round, as they may be gone after a wait. At speed 2 the
  // way from 0 to 1 takes half a second.
  while (from != to && Particle()) {
    from = MoveTowards(from, to, speed * Clock::FrameTime());
    Particle()->custom.x = from;
    co_await nextFrame();
  }
}

static const Registered<PlayerEffectModel> playerEffectModel;
static const Registered<JumpPadEffectModule> jumpPadEffectModule;

}  // namespace game
