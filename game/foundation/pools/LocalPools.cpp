#include "game/foundation/pools/LocalPools.h"

#include <algorithm>

namespace game {

SceneObject& CopyInactive(const SceneObject& prefab, Ref<SceneObject> parent) {
  return SceneObject::Copy(prefab, {.parent = parent, .prepare = [](SceneObject& copy) { copy.SetActive(false); }});
}

std::size_t LocalPools::IndexOf(const SceneObject& prefab) const {
  return static_cast<std::size_t>(std::ranges::find(m_pools, Prefab(prefab), &Pool::prefab) - m_pools.begin());
}

void LocalPools::Create(const SceneObject& prefab, int size) {
  if (Has(prefab)) return;
  m_pools.push_back({prefab, {}});
  for (int i = 0; i < size; ++i) m_pools.back().free.push_back(Make(m_pools.size() - 1));
}

bool LocalPools::Has(const SceneObject& prefab) const { return IndexOf(prefab) < m_pools.size(); }

LocalPools::Prefab LocalPools::FindBy(std::string_view name) const {
  for (const Pool& pool : m_pools) {
    if (pool.prefab && pool.prefab->name == name) return pool.prefab;
  }
  return nullptr;
}

SceneObject& LocalPools::Make(std::size_t pool) {
  std::erase_if(m_copies, [](const auto& entry) { return !entry.second.object; });  // what others have destroyed
  SceneObject& copy = CopyInactive(*m_pools[pool].prefab, m_home);
  m_copies[copy.Id()] = {copy, pool};
  return copy;
}

Ref<SceneObject> LocalPools::Take(const SceneObject& prefab) {
  const std::size_t index = IndexOf(prefab);
  if (index == m_pools.size()) return nullptr;
  std::deque<Ref<SceneObject>>& free = m_pools[index].free;
  while (!free.empty() && (!free.front() || free.front()->IsEnding())) free.pop_front();
  if (free.empty()) free.push_back(Make(index));
  const Ref<SceneObject> copy = free.front();
  free.pop_front();
  m_copies[copy->Id()].use = ++m_uses;
  // Its parents may have scaled it in an earlier use.
  copy->SetLocalScale(prefab.LocalScale());
  return copy;
}

bool LocalPools::GiveBack(SceneObject& object) {
  auto copy = m_copies.find(object.Id());
  if (copy == m_copies.end()) return false;
  if (std::exchange(copy->second.use, 0) == 0) return true;
  m_pools[copy->second.pool].free.push_back(object);
  object.SetActive(false);
  object.SetParent(m_home);
  return true;
}

std::uint64_t LocalPools::UseOf(const SceneObject& object) const {
  auto copy = m_copies.find(object.Id());
  return copy == m_copies.end() ? 0 : copy->second.use;
}

std::vector<Ref<SceneObject>> LocalPools::InUse(Prefab prefab) const {
  std::vector<const Copy*> found;
  for (const auto& [id, copy] : m_copies) {
    const bool isWanted = !prefab || m_pools[copy.pool].prefab == prefab;
    if (copy.object && copy.use != 0 && isWanted) found.push_back(&copy);
  }
  std::ranges::sort(found, {}, &Copy::use);
  std::vector<Ref<SceneObject>> objects;
  for (const Copy* copy : found) objects.push_back(copy->object);
  return objects;
}

}  // namespace game
