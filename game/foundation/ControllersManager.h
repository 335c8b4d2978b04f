#pragma once
#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

// The registry: live objects, found by their class. They enter themselves when they come up and leave when they end.
class ControllersManager {
 public:
  static void Init();  // start-up hook
  static ControllersManager& Instance();
  ControllersManager() { ++s_changes; }

  void AddController(Ref<Tracked>);
  void RemoveController(Ref<Tracked>);
  template <class T> Ref<T> GetController() const;                      // T: class or interface; the first that entered
  template <class T> void GetControllerOrWait(Delegate<Ref<T>> found);  // calls `found` now, or when a T enters
  void ResetEvents();                                                   // forgets whoever waits or listens

  Event<Ref<Tracked>> ControllerAdded;

 private:
  static inline std::uint64_t s_changes = 0;  // how often objects entered or left, in all registries
  std::vector<Ref<Tracked>> m_controllers;
};

// Asked many times a frame, so the answer is kept until an object enters or leaves.
template <class T> Ref<T> ControllersManager::GetController() const {
  static Ref<T> found;
  static std::uint64_t askedAt = 0;
  const bool hasEnded = !found && found != Ref<T>();
  if (askedAt == s_changes && !hasEnded) return found;
  askedAt = s_changes;
  found = nullptr;
  for (const Ref<Tracked>& controller : m_controllers) {
    if (T* wanted = dynamic_cast<T*>(controller.Get())) return found = wanted;
  }
  return nullptr;
}

template <class T> Ref<T> FindController() { return ControllersManager::Instance().GetController<T>(); }

template <class T> void ControllersManager::GetControllerOrWait(Delegate<Ref<T>> found) {
  if (Ref<T> present = GetController<T>()) return found(present);
  // The listener is removed when `owner` ends, and nothing but the listener keeps `owner` alive. So `owner.reset()`
  // removes the listener, and `found` is called only once.
  auto owner = std::make_shared<Tracked>();
  ControllerAdded += By(owner.get(), [owner, found](Ref<Tracked> added) mutable {
    T* wanted = dynamic_cast<T*>(added.Get());
    if (!wanted) return;
    owner.reset();
    found(wanted);
  });
}

}  // namespace game
