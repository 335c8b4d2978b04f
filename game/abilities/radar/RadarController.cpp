#include "game/abilities/radar/RadarController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/abilities/radar/Radar.h"
#include "game/abilities/radar/RadarEffectController.h"
#include "game/abilities/thrown/ThrowingAbilityController.h"
#include "game/audio/SoundController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/player/PlayerTags.h"

namespace game {

void RadarController::OnThrown() { Object().Find<SoundController>()->MakeSound("Detonate"); }

void RadarController::OnFrame() {
  if (!IsLocal() || Destroyed()) return;
  if (m_deactivationTime == 0) {
    Object().SetRotation(Object().Rotation() * AngleAxis(m_rotationSpeed * Clock::FrameTime(), {0.6f, 0.6f, 0.5f}));
  } else if (Clock::Now() >= m_deactivationTime) {
    Destroy(/*isDelay=*/true);
  } else if (Clock::Now() >= m_nextScanEvent) {
    Scan(/*showEffect=*/false);
  }
}

// It flies on through people, whatever state they are in, and what belongs to them.
void RadarController::OnLocalCollision(Collider& other) {
  if (m_deactivationTime != 0 || std::ranges::count(PlayerTags::All, other.Object().Root().tag) > 0) return;
  Object().SetRotation({1, 0, 0, 0});
  StopForAll();
  m_deactivationTime = Clock::Now() + dynamic_cast<const RadarAbilityContainer&>(*preset).lifetime;
  Scan(/*showEffect=*/true);
}

// A little longer than until the next one, so that nobody flickers.
void RadarController::Scan(bool showEffect) {
  constexpr float Longer = 0.5f;
  m_nextScanEvent = Clock::Now() + scanInterval;
  const float radius = dynamic_cast<const RadarAbilityContainer&>(*preset).radius;
  Object().Find<Radar>()->TryScan(radius, scanInterval + Longer, showEffect);
}

void RadarController::OnDestroyed() { Object().Find<RadarEffectController>()->End(); }

namespace {

struct RadarAbilityController final : ThrowingAbilityController {};

const Registered<RadarController> registered;
const Registered<RadarAbilityController> ability;

}  // namespace
}  // namespace game
