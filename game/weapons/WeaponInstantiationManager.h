#pragma once
#include <deque>

#include "engine/assets/Record.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

// Makes the objects of weapons: at most one every two frames, since their models are heavy.
class WeaponInstantiationManager final : public Component, public IWeaponInstantiationManager {
 public:
  using OnComplete = Delegate<Ref<SceneObject>>;

  // High requests are served first, then Medium ones; of several alike the latest goes first. Low ones follow in the
  // order in which they were made. Calls `onComplete` a frame after the object was made, or with null if there is no
  // template. If nobody waits for the object any more, it is destroyed.
  void InstantiateAsync(Ref<const SceneObject> origin, OperationPriority priority, OnComplete onComplete);
  void Clear() override;

  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  struct Task {
    Ref<const SceneObject> origin;
    OperationPriority priority;
    OnComplete onComplete;
  };
  struct Delivery {
    Ref<SceneObject> object;
    OnComplete onComplete;
  };
  void CreateNext();
  void Deliver();

  std::deque<Task> m_instantiationQueue;
  std::optional<Delivery> m_delivery;
};

}  // namespace game
