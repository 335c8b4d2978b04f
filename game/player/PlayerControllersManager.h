#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// The components of a player, found by their type. The player's template lists them.
class PlayerControllersManager final : public Component {
 public:
  template <class T> Ref<T> GetController() const {
    for (const Ref<Component>& controller : m_controllers) {
      if (T* found = dynamic_cast<T*>(controller.Get())) return found;
    }
    return nullptr;
  }
  // Also finds components that stand beside this one without being listed.
  template <class T> Ref<T> GetControllerSafe() {
    if (const Ref<T> listed = GetController<T>()) return listed;
    const Ref<T> beside = Object().Find<T>();
    m_controllers.push_back(dynamic_cast<Component*>(beside.Get()));
    return beside;
  }

  static void Fields(auto&& field) { field(Names<&PlayerControllersManager::m_controllers>); }

 private:
  std::vector<Ref<Component>> m_controllers;
};

}  // namespace game
