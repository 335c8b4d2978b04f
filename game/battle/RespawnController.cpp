#include "game/battle/RespawnController.h"

#include <algorithm>
#include <limits>

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

constexpr float MinDistance = 1.5f;  // metres; whoever is nearer to a place stands at it

// Whether players who stand at `by` could see the eyes or the middle of somebody at `place`.
bool IsSeen(Vec3 place, std::span<const Vec3> by) {
  const Vec3 toEyes{0, 0.7f, 0};
  return std::ranges::any_of(by, [&](Vec3 player) {
    const auto sees = [&](Vec3 point) {
      return !Physics::CastLine(player + toEyes, point, Layers::GetLayerMasks({"Level"}));
    };
    return sees(place) || sees(place + toEyes);
  });
}

}  // namespace

void RespawnController::SpawnPlayer(SceneObject& player, Ref<SceneObject> cameraHolder) const {
  const Quat rotation = LookRotation(Object().Forward());
  player.SetPosition(Object().Position());
  player.SetRotation(rotation);
  if (cameraHolder) cameraHolder->SetRotation(rotation);
}

bool RespawnController::Has(const SceneObject& player) const {
  return glm::distance(player.Position(), Object().Position()) < MinDistance;
}

float RespawnController::GetMinDistanceToPawn(std::span<const Vec3> positions) const {
  float nearest = std::numeric_limits<float>::max();
  for (const Vec3& position : positions) nearest = std::min(nearest, glm::distance(position, Object().Position()));
  return nearest;
}

bool RespawnController::IsSafe(std::span<const Vec3> players, std::span<const Vec3> opponents) const {
  return GetMinDistanceToPawn(players) >= MinDistance && !IsSeen(Object().Position(), opponents);
}

void RespawnsCollection::OnCreate() { ControllersManager::Instance().AddController(this); }

RespawnsCollection::Places RespawnsCollection::Where(bool (*holds)(const RespawnController&)) const {
  Places places;
  std::ranges::copy_if(m_main, std::back_inserter(places), [&](const auto& place) { return place && holds(*place); });
  return places;
}

RespawnsCollection::Places RespawnsCollection::OfAnyTeam() const {
  return Where([](const auto& place) { return !place.TestModePlayerSpawn() && !place.BotSpawnPoint(); });
}

RespawnsCollection::Places RespawnsCollection::For(const PlayerModel& player, GameModeType mode) const {
  if (mode == GameModeType::Test) {
    Places places;
    if (!player.IsPlayer) places = Where([](const auto& place) { return place.BotSpawnPoint(); });
    if (places.empty()) places = Where([](const auto& place) { return place.TestModePlayerSpawn(); });
    if (!places.empty()) return places;
  }
  const Places all = OfAnyTeam();
  const game::Team team = player.Team == game::Team::red ? game::Team::red : game::Team::blue;
  const game::Team side = HasTeams(mode) ? team : game::Team::none;
  Places own = all;
  std::erase_if(own, [side](const auto& place) { return place->Team() != side; });
  return HasTeams(mode) || !own.empty() ? own : all;
}

Ref<RespawnController> ChooseRespawn(std::span<const Ref<RespawnController>> from, std::span<const Vec3> players,
                                     std::span<const Vec3> opponents) {
  std::vector<Ref<RespawnController>> free, hidden;
  for (const Ref<RespawnController>& place : from) {
    if (place->GetMinDistanceToPawn(players) >= MinDistance) free.push_back(place);
    if (place->IsSafe(players, opponents)) hidden.push_back(place);
  }
  if (free.empty()) return from.empty() ? nullptr : from.front();
  if (hidden.empty()) {
    return *std::ranges::max_element(free, {},
                                     [&](const auto& place) { return place->GetMinDistanceToPawn(opponents); });
  }
  return hidden[static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(hidden.size())))];
}

static const Registered<RespawnController> registered;
static const Registered<RespawnsCollection> registeredCollection;

}  // namespace game
