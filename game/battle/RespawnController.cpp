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

RespawnsCollection::Places RespawnsCollection::Where(bool (*holds)(const RespawnController&)) const {
  Places places;
  std::ranges::copy_if(m_main, std::back_inserter(places), [&](const auto& place) { return place && holds(*place); });
  return places;
}

RespawnsCollection::Places RespawnsCollection::ForPlayers(GameModeType mode, game::Team team) const {
  if (mode == GameModeType::Test) {
    Places places = Where([](const RespawnController& place) { return place.TestModePlayerSpawn(); });
    if (!places.empty()) return places;
  }
  Places places = Where([](const auto& place) { return !place.TestModePlayerSpawn() && !place.BotSpawnPoint(); });
  if (mode < GameModeType::TeamDeathmatch) return places;
  const game::Team side = team == game::Team::red ? game::Team::red : game::Team::blue;
  std::erase_if(places, [side](const auto& place) { return place->Team() != side; });
  return places;
}

RespawnsCollection::Places RespawnsCollection::ForTestBots() const {
  Places places = Where([](const auto& place) { return !place.TestModePlayerSpawn() && place.BotSpawnPoint(); });
  return places.empty() ? ForPlayers(GameModeType::Test, game::Team::none) : places;
}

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
