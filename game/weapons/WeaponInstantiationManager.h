#pragma once
#include <deque>

#include "engine/assets/Record.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

// Makes the objects of weapons, only one in two frames, since their models are heavy.
class WeaponInstantiationManager final : public Component, public IWeaponInstantiationManager {
 public:
  using OnComplete = Delegate<Ref<SceneObject>>;

  // The latest High request comes first, then the latest Medium one; Low ones wait their turn. Answers a frame after
  // the object was made; with null if there is no template. An object that nobody waits for any more isn't kept.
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
