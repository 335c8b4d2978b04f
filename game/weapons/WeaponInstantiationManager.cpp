#include "game/weapons/WeaponInstantiationManager.h"

#include <algorithm>

#include "game/foundation/ControllersManager.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void WeaponInstantiationManager::OnCreate() { ControllersManager::Instance().AddController(this); }

void WeaponInstantiationManager::OnDestroy() { Clear(); }

void WeaponInstantiationManager::Clear() {
  const auto waiting = std::exchange(m_instantiationQueue, {});
  if (m_delivery) Deliver();
  for (const Task& task : waiting) task.onComplete(nullptr);
}

void WeaponInstantiationManager::InstantiateAsync(Ref<const SceneObject> origin, OperationPriority priority,
                                                  OnComplete onComplete) {
  const auto isNoMoreUrgent = [priority](const Task& waiting) { return waiting.priority <= priority; };
  const auto place = priority == OperationPriority::Low ? m_instantiationQueue.end()
                                                        : std::ranges::find_if(m_instantiationQueue, isNoMoreUrgent);
  m_instantiationQueue.insert(place, {origin, priority, std::move(onComplete)});
}

void WeaponInstantiationManager::OnFrame() {
  if (m_delivery) return Deliver();
  std::erase_if(m_instantiationQueue, [](const Task& task) { return !task.onComplete; });
  if (!m_instantiationQueue.empty()) CreateNext();
}

void WeaponInstantiationManager::CreateNext() {
  Task task = std::move(m_instantiationQueue.front());
  m_instantiationQueue.pop_front();
  Ref<SceneObject> made;
  if (task.origin) {
    made = SceneObject::Copy(*task.origin,
                             {.parent = Object(), .position = Object().Position(), .rotation = Quat(1, 0, 0, 0)});
  } else {
    CinderLog::LogError("The Object you want to instantiate is null. Skipping.");
  }
  m_delivery = {made, std::move(task.onComplete)};
}

void WeaponInstantiationManager::Deliver() {
  const auto [object, onComplete] = *std::exchange(m_delivery, std::nullopt);
  if (object && !onComplete) return GameObjectExtensions::DestroyWithMaterials(*object);
  onComplete(object);
}

static const Registered<WeaponInstantiationManager> registered;

}  // namespace game
