#include "game/weapons/WeaponInstantiationManager.h"

#include <algorithm>

#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void WeaponInstantiationManager::OnCreate() { ControllersManager::Instance().AddController(this); }

void WeaponInstantiationManager::OnDestroy() { Clear(); }

void WeaponInstantiationManager::Clear() {
  const auto delivery = std::exchange(m_delivery, std::nullopt);
  const auto waiting = std::exchange(m_instantiationQueue, {});
  if (delivery) delivery->onComplete(delivery->object);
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
  if (const auto delivery = std::exchange(m_delivery, std::nullopt)) return delivery->onComplete(delivery->object);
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

static const Registered<WeaponInstantiationManager> registered;

}  // namespace game
