#pragma once
#include <vector>

#include "engine/physics/Collider.h"
#include "game/battle/pickups/NetworkInteractable.h"

namespace game {

// Knows which things its trigger touches that could be used; for its own client only.
class NetworkInteractionController final : public BaseGameObject, public TriggerEnter, public TriggerExit {
 public:
  using Needs = Beside<NetObject>;

  Ref<NetworkInteractable> Nearest() const;  // none: there is none
  Event<NetworkInteractable&> PeekInteractableObject, LostInteractableObject;

  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;

 private:
  void Remove(NetworkInteractable& interactable);

  std::vector<Ref<NetworkInteractable>> m_currentObjects;
};

}  // namespace game
