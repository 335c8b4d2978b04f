#include "game/presentation/AimIKController.h"

#include <algorithm>

#include "engine/core/Engine.h"

namespace game {

void AimIKController::SetWeight(float weight) { Solver().weight = std::clamp(weight, 0.0f, 1.0f) * m_weightOverride; }

void AimIKController::Fade(float target, float speed) {
  m_fade.Stop();
  m_fade = StartRoutine(FadeTo(target * m_weightOverride, speed));
}

Routine AimIKController::FadeTo(float target, float speed) {
  while (Weight() != target) {
    Solver().weight = MoveTowards(Weight(), target, speed * Clock::FrameTime());
    co_await nextFrame();
  }
}

static const Registered<AimIKController> registered;

}  // namespace game
