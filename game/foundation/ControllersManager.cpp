#include "game/foundation/ControllersManager.h"

#include "engine/core/Engine.h"
#include "engine/core/Scene.h"

namespace game {

void ControllersManager::Init() {
  Scenes::Unloaded() += [](const Scene&) { Instance().ResetEvents(); };
}

ControllersManager& ControllersManager::Instance() {
  static Global<ControllersManager> registry;
  return *registry;
}

void ControllersManager::AddController(Ref<Tracked> controller) {
  ++s_changes;
  std::erase(m_controllers, nullptr);  // those that ended without RemoveController
  m_controllers.push_back(controller);
  ControllerAdded.Raise(controller);
}

void ControllersManager::RemoveController(Ref<Tracked> controller) {
  ++s_changes;
  auto entry = std::find(m_controllers.begin(), m_controllers.end(), controller);
  if (entry != m_controllers.end()) m_controllers.erase(entry);
}

void ControllersManager::ResetEvents() { ControllerAdded.Clear(); }

}  // namespace game
