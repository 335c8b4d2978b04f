#include "game/battle/pickups/StuffController.h"

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "game/player/PlayerTags.h"

namespace game {
namespace {

constexpr float DegreesPerSecond = 20;

}  // namespace

void StuffController::OnCreate() {
  Object().SetLocalRotation(FromEuler({0, Random::Shared().Between(0, 359), 0}));
  const int chosen = Random::Shared().Below(static_cast<int>(m_tinVariants.size()));
  for (int i = 0; const Ref<SceneObject>& look : m_tinVariants) look->SetActive(i++ == chosen);
}

void StuffController::OnFrame() {
  Object().SetLocalRotation(Object().LocalRotation() * FromEuler({0, DegreesPerSecond * Clock::FrameTime(), 0}));
}

void StuffController::OnTriggerEnter(Collider& other) {
  if (!IsActiveAndEnabled() || other.Object().Root().tag != PlayerTags::LOCAL_PLAYER) return;
  PickedUp.Raise(*this);
  Object().SetActive(false);
}

void StuffController::OnDisable() {
  Removed.Raise();
  Removed.Clear();
  PickedUp.Clear();
}

static const Registered<StuffController> registered;

}  // namespace game
