#include "game/foundation/pools/ObjectPool.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <span>

#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/pools/NetworkPools.h"

namespace game {
namespace {

Ref<ObjectPool> current;

// An inactive copy, on which no hook has run yet.
SceneObject& CopyInactive(const SceneObject& prefab, Ref<SceneObject> parent) {
  return SceneObject::Copy(prefab, {.parent = parent, .prepare = [](SceneObject& copy) { copy.SetActive(false); }});
}

}  // namespace

Ref<ObjectPool> ObjectPool::Instance() {
  if (!current) current = Scenes::Find<ObjectPool>();
  return current;
}

void ObjectPool::OnCreate() {
  current = this;
  if (m_startupPoolMode == StartupPoolMode::WhenCreated) CreateStartupPools();
}

void ObjectPool::OnStart() {
  if (m_startupPoolMode == StartupPoolMode::WhenStarted) CreateStartupPools();
}

void ObjectPool::CreateStartupPools() const {
  for (const StartupPool& pool : m_startupPools) {
    if (pool.Prefab) CreatePool(*pool.Prefab, pool.Size);
  }
}

void ObjectPool::CreatePool(const SceneObject& prefab, int size) {
  const Ref<ObjectPool> self = Instance();
  if (!self || IsPoolExist(prefab)) return;
  self->m_pools.push_back({prefab, {}});
  for (int i = 0; i < size; ++i) self->m_pools.back().free.push_back(self->Make(self->m_pools.size() - 1));
}

bool ObjectPool::IsPoolExist(const SceneObject& prefab) {
  const Ref<ObjectPool> self = Instance();
  return self && std::ranges::count(self->m_pools, Prefab(prefab), &Pool::prefab) > 0;
}

SceneObject& ObjectPool::Make(std::size_t pool) {
  std::erase_if(m_copies, [](const auto& entry) { return !entry.second.object; });  // copies that others have destroyed
  SceneObject& copy = CopyInactive(*m_pools[pool].prefab, Object());
  m_copies[copy.Id()] = {copy, pool};
  return copy;
}

Ref<SceneObject> ObjectPool::Take(const SceneObject& prefab) {
  const auto pool = std::ranges::find(m_pools, Prefab(prefab), &Pool::prefab);
  if (pool == m_pools.end()) return nullptr;
  std::deque<Ref<SceneObject>>& free = pool->free;
  while (!free.empty() && (!free.front() || free.front()->IsEnding())) free.pop_front();
  if (free.empty()) free.push_back(Make(std::size_t(pool - m_pools.begin())));
  const Ref<SceneObject> copy = free.front();
  free.pop_front();
  m_copies[copy->Id()].use = ++m_uses;
  // Its parents may have scaled it in an earlier use.
  copy->SetLocalScale(prefab.LocalScale());
  return copy;
}

SceneObject& ObjectPool::Spawn(const SceneObject& prefab, const SpawnSettings& settings) {
  const Ref<ObjectPool> self = Instance();
  const Ref<SceneObject> pooled = self ? self->Take(prefab) : nullptr;
  SceneObject& copy = pooled ? *pooled : CopyInactive(prefab, nullptr);
  copy.name = prefab.name;
  copy.SetParent(settings.parent, settings.worldPositionStays ? Keep::WorldPose : Keep::LocalPose);
  copy.SetLocalPosition(settings.position);
  copy.SetLocalRotation(settings.rotation);
  copy.SetActive(settings.setActive);
  return copy;
}

bool ObjectPool::GiveBack(SceneObject& object) {
  const auto copy = m_copies.find(object.Id());
  if (copy == m_copies.end()) return false;
  if (std::exchange(copy->second.use, 0) == 0) return true;
  m_pools[copy->second.pool].free.push_back(object);
  object.SetActive(false);
  object.SetParent(Object());
  return true;
}

void ObjectPool::Recycle(SceneObject& copy, float delaySeconds) {
  const Ref<ObjectPool> self = Instance();
  if (delaySeconds > 0) {
    CoroutineExtention::Run(RecycleLater(copy, delaySeconds));
  } else if (!self || !self->GiveBack(copy)) {
    copy.Destroy();
  }
}

Routine ObjectPool::RecycleLater(Ref<SceneObject> copy, float delaySeconds) {
  const std::uint64_t use = UseOf(*copy);
  co_await seconds(delaySeconds);
  if (copy && UseOf(*copy) == use) Recycle(*copy);
}

void ObjectPool::RecycleAll(Prefab prefab) {
  for (const Ref<SceneObject>& copy : GetSpawned(prefab)) Recycle(*copy);
  if (!prefab) NetworkPools::RecycleAllNetworkObjects();
}

std::uint64_t ObjectPool::UseOf(const SceneObject& object) {
  const Ref<ObjectPool> self = Instance();
  if (!self) return 0;
  const auto copy = self->m_copies.find(object.Id());
  return copy == self->m_copies.end() ? 0 : copy->second.use;
}

std::vector<Ref<SceneObject>> ObjectPool::GetSpawned(Prefab prefab) {
  std::map<std::uint64_t, Ref<SceneObject>> byUse;
  if (const Ref<ObjectPool> self = Instance()) {
    for (const auto& [id, copy] : self->m_copies) {
      const bool isWanted = !prefab || self->m_pools[copy.pool].prefab == prefab;
      if (copy.object && copy.use != 0 && isWanted) byUse.emplace(copy.use, copy.object);
    }
  }
  const auto objects = std::views::values(byUse);
  return {objects.begin(), objects.end()};
}

std::vector<Ref<SceneObject>> ObjectPool::GetPooled(Prefab prefab) {
  std::vector<Ref<SceneObject>> pooled;
  const Ref<ObjectPool> self = Instance();
  for (const Pool& pool : self ? std::span(self->m_pools) : std::span<Pool>()) {
    if (prefab && pool.prefab != prefab) continue;
    std::ranges::copy_if(pool.free, std::back_inserter(pooled),
                         [](const auto& copy) { return copy && !copy->IsEnding(); });
  }
  return pooled;
}

ObjectPool::Prefab ObjectPool::FindGameObjectBy(std::string_view prefabName) {
  const Ref<ObjectPool> self = Instance();
  if (!self) return nullptr;
  const auto isNamed = [&](const Pool& pool) { return pool.prefab && pool.prefab->name == prefabName; };
  const auto pool = std::ranges::find_if(self->m_pools, isNamed);
  return pool == self->m_pools.end() ? nullptr : pool->prefab;
}

static const Registered<ObjectPool> registered;

}  // namespace game
