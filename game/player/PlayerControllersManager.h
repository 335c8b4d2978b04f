#pragma once
#include "game/foundation/BaseGameObject.h"
namespace game {
class PlayerControllersManager : public Component {
 public:
  template <class T> Ref<T> GetController() const {
    for (const Ref<Component>& c : m_controllers)
      if (T* found = dynamic_cast<T*>(c.Get())) return found;
    return {};
  }
  template <class T> Ref<T> GetControllerSafe() {
    if (Ref<T> listed = GetController<T>()) return listed;
    Ref<T> beside = Object().Find<T>();
    m_controllers.push_back(dynamic_cast<Component*>(beside.Get()));
    return beside;
  }
  static void Fields(auto&& field) { field("controllers", &PlayerControllersManager::m_controllers); }

 private:
  std::vector<Ref<Component>> m_controllers;
};
}  // namespace game
