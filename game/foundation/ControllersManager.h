#pragma once
#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

// Who is there: live objects, found by what they are. They enter themselves when they come up and leave when they end.
class ControllersManager {
 public:
  static void Init();  // start-up hook
  static ControllersManager& Instance();

  void AddController(Ref<Tracked>);
  void RemoveController(Ref<Tracked>);
  template <class T> Ref<T> GetController() const;                      // T: class or interface; the first that entered
  template <class T> void GetControllerOrWait(Delegate<Ref<T>> found);  // at once, or when it enters this scene
  void ResetEvents();                                                   // forgets whoever waits

  Event<Ref<Tracked>> ControllerAdded;

 private:
  std::vector<Ref<Tracked>> m_controllers;
};

template <class T> Ref<T> ControllersManager::GetController() const {
  for (const Ref<Tracked>& controller : m_controllers) {
    if (T* found = dynamic_cast<T*>(controller.Get())) return found;
  }
  return nullptr;
}

template <class T> Ref<T> FindController() { return ControllersManager::Instance().GetController<T>(); }

template <class T> void ControllersManager::GetControllerOrWait(Delegate<Ref<T>> found) {
  if (Ref<T> present = GetController<T>()) return found(present);
  // The listener ends with its owner, and gives it up once it has called back.
  auto owner = std::make_shared<Tracked>();
  ControllerAdded += {owner.get(), [owner, found](Ref<Tracked> added) mutable {
                        T* wanted = dynamic_cast<T*>(added.Get());
                        if (!wanted) return;
                        owner.reset();
                        found(wanted);
                      }};
}

}  // namespace game
