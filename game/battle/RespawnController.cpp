#include "game/battle/RespawnController.h"

#include <algorithm>
#include <limits>

#include "engine/core/Random.h"
#include "game/foundation/ControllersManager.h"

namespace game {

void RespawnController::SpawnPlayer(SceneObject& player, Ref<SceneObject> cameraHolder) const {
  const Quat rotation = LookRotation(Object().Forward());
  player.SetPosition(Object().Position());
  player.SetRotation(rotation);
  if (cameraHolder) cameraHolder->SetRotation(rotation);
}

float RespawnController::GetMinDistanceToPawn(std::span<const Vec3> positions) const {
  float nearest = std::numeric_limits<float>::max();
  for (const Vec3& position : positions) nearest = std::min(nearest, glm::distance(position, Object().Position()));
  return nearest;
}

void RespawnsCollection::OnCreate() {
  BaseGameObject::OnCreate();
  ControllersManager::Instance().AddController(this);
}

void RespawnsCollection::OnDestroy() { ControllersManager::Instance().RemoveController(this); }

Ref<RespawnController> ChooseRespawn(std::span<const Ref<RespawnController>> from, std::span<const Vec3> players) {
  constexpr float MinDistance = 1.5f;
  std::vector<Ref<RespawnController>> free;
  for (const Ref<RespawnController>& place : from) {
    if (place->GetMinDistanceToPawn(players) >= MinDistance) free.push_back(place);
  }
  if (free.empty()) return from.empty() ? nullptr : from.front();
  return free[static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(free.size())))];
}

static const Registered<RespawnController> registered;
static const Registered<RespawnsCollection> registeredCollection;

}  // namespace game
