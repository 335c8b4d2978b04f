#pragma once
#include <deque>

#include "engine/assets/Record.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

// Makes the weapons' objects, one every second frame: models are heavy.
class WeaponInstantiationManager final : public Component, public IWeaponInstantiationManager {
 public:
  using OnComplete = Delegate<Ref<SceneObject>>;

  // Of High requests the latest is first, then the latest Medium one; Low ones come in turn. Answered a frame after the
  // object was made; with none where there is no template. What nobody waits for any more isn't kept.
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
