#include "game/battle/pickups/NetworkInteractionController.h"

#include <algorithm>

namespace game {

Ref<NetworkInteractable> NetworkInteractionController::Nearest() const {
  const auto nearest = std::ranges::min_element(m_currentObjects, {}, [this](const Ref<NetworkInteractable>& other) {
    return glm::distance(other->Object().Position(), Object().Position());
  });
  return nearest == m_currentObjects.end() ? nullptr : *nearest;
}

void NetworkInteractionController::OnTriggerEnter(Collider& other) {
  const Ref<NetworkInteractable> found = other.Object().Find<NetworkInteractable>();
  const bool isMine = Object().Find<NetObject>()->IsMine();
  if (!isMine || !found || std::ranges::count(m_currentObjects, found) > 0) return;
  found->Destroyed += {this, &NetworkInteractionController::Remove};
  m_currentObjects.push_back(found);
  PeekInteractableObject.Raise(*found);
}

void NetworkInteractionController::OnTriggerExit(Collider& other) {
  if (const auto left = other.Object().Find<NetworkInteractable>()) Remove(*left);
}

void NetworkInteractionController::Remove(NetworkInteractable& interactable) {
  if (std::erase(m_currentObjects, Ref(interactable)) == 0) return;
  interactable.Destroyed -= {this, &NetworkInteractionController::Remove};
  LostInteractableObject.Raise(interactable);
}

static const Registered<NetworkInteractionController> registered;

}  // namespace game
