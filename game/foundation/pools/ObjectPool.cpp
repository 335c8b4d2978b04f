#include "game/foundation/pools/ObjectPool.h"

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/pools/LocalPools.h"

namespace game {
namespace {

Ref<ObjectPool> current;

}  // namespace

ObjectPool::ObjectPool() = default;
ObjectPool::~ObjectPool() = default;

Ref<ObjectPool> ObjectPool::Instance() {
  if (!current) current = Scenes::Find<ObjectPool>();
  return current && current->m_local ? current : nullptr;
}

void ObjectPool::OnCreate() {
  current = this;
  m_local = std::make_unique<LocalPools>(Object());
  if (m_startupPoolMode == StartupPoolMode::WhenCreated) CreateStartupPools();
}

void ObjectPool::OnStart() {
  if (m_startupPoolMode == StartupPoolMode::WhenStarted) CreateStartupPools();
}

void ObjectPool::CreateStartupPools() {
  for (const StartupPool& pool : m_startupPools) {
    if (pool.Prefab) m_local->Create(*pool.Prefab, pool.Size);
  }
}

void ObjectPool::CreatePool(const SceneObject& prefab, int size) {
  if (Ref<ObjectPool> pool = Instance()) pool->m_local->Create(prefab, size);
}

SceneObject& ObjectPool::Spawn(const SceneObject& prefab, const SpawnSettings& settings) {
  const Ref<ObjectPool> pool = Instance();
  const Ref<SceneObject> pooled = pool ? pool->m_local->Take(prefab) : nullptr;
  SceneObject& copy = pooled ? *pooled : CopyInactive(prefab, nullptr);
  copy.name = prefab.name;
  copy.SetParent(settings.parent, settings.worldPositionStays ? Keep::WorldPose : Keep::LocalPose);
  copy.SetLocalPosition(settings.position);
  copy.SetLocalRotation(settings.rotation);
  copy.SetActive(settings.setActive);
  return copy;
}

void ObjectPool::Recycle(SceneObject& copy, float delaySeconds) {
  const Ref<ObjectPool> pool = Instance();
  if (delaySeconds <= 0) {
    if (!pool || !pool->m_local->GiveBack(copy)) copy.Destroy();
  } else if (pool) {
    pool->StartRoutine(pool->RecycleLater(copy, delaySeconds));
  } else {
    CoroutineExtention::Run(DestroyLater(copy, delaySeconds));
  }
}

Routine ObjectPool::RecycleLater(Ref<SceneObject> copy, float delaySeconds) {
  const std::uint64_t use = m_local->UseOf(*copy);
  co_await seconds(delaySeconds);
  if (copy && m_local->UseOf(*copy) == use) Recycle(*copy);
}

Routine ObjectPool::DestroyLater(Ref<SceneObject> copy, float delaySeconds) {
  co_await seconds(delaySeconds);
  if (copy) copy->Destroy();
}

void ObjectPool::RecycleAll(const SceneObject& prefab) {
  for (const Ref<SceneObject>& copy : GetSpawned(prefab)) Recycle(*copy);
}

void ObjectPool::RecycleAll() {
  const Ref<ObjectPool> pool = Instance();
  if (!pool) return;
  for (const Ref<SceneObject>& copy : pool->m_local->InUse(nullptr)) Recycle(*copy);
}

bool ObjectPool::IsSpawned(const SceneObject& copy) {
  const Ref<ObjectPool> pool = Instance();
  return pool && pool->m_local->UseOf(copy) != 0;
}

std::vector<Ref<SceneObject>> ObjectPool::GetSpawned(const SceneObject& prefab) {
  const Ref<ObjectPool> pool = Instance();
  return pool ? pool->m_local->InUse(prefab) : std::vector<Ref<SceneObject>>();
}

Ref<const SceneObject> ObjectPool::FindGameObjectBy(std::string_view prefabName) {
  const Ref<ObjectPool> pool = Instance();
  return pool ? pool->m_local->FindBy(prefabName) : nullptr;
}

static const Registered<ObjectPool> registered;

}  // namespace game
