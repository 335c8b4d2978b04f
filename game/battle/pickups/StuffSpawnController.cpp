#include "game/battle/pickups/StuffSpawnController.h"

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/session/room/NetworkObjectPool.h"

namespace game {
namespace {

constexpr int PooledStuff = 30;

}  // namespace

// Before anything that the room has kept arrives.
void StuffSpawnController::OnEnable() { ObjectPool::CreatePool(*m_stuffPrefab, PooledStuff); }

std::vector<std::int32_t> StuffSpawnController::SpawnStuff(int count) {
  std::vector<Vec3> places;
  for (int i = 0; i < count; ++i) {
    const float distance = Random::Shared().Between(0, m_radius);
    const Vec3 way = FromEuler({0, Random::Shared().Between(0, 360), 0}) * Vec3(0, 0, distance);
    const Vec3 start = Object().Position() + way + Vec3(0, m_startHeight, 0);
    if (const auto hit = Physics::Cast({start, {0, -1, 0}}, Physics::Endless, m_ground)) places.push_back(hit->point);
  }
  std::vector<std::int32_t> ids;
  const Ref<NetworkObjectPool> pool = NetworkObjectPool::Instance();
  if (!pool || places.empty()) return ids;
  for (const auto& spawned : pool->MultipleSpawn(*m_stuffPrefab, static_cast<int>(places.size()), places))
    ids.push_back(spawned.Id);
  return ids;
}

static const Registered<StuffSpawnController> registered;

}  // namespace game
