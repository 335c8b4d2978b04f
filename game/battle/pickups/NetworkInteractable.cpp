#include "game/battle/pickups/NetworkInteractable.h"
#include "game/foundation/tools/Collections.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"

namespace game {

void NetworkInteractable::ListCalls(Calls& calls) {
  using T = NetworkInteractable;
  calls.On<From::Anybody, &T::RequsetInteractRPC, &T::DestroyRequestRPC>();
  calls.On<From::Controller, &T::ResponseInteractRPC, &T::SetBusyBuffered>();
}

void NetworkInteractable::RequestInteract(Answer answer) {
  Give(false);
  if (!CanBeUsed()) return answer(false);
  m_pending = std::move(answer);
  View().Call<&NetworkInteractable::RequsetInteractRPC>(To::All, Room::Current().Me().actor.number);
}

void NetworkInteractable::Give(bool canBeUsed) { std::exchange(m_pending, nullptr)(canBeUsed); }

// Ignores the user that the call names: clients may ask only for their own players.
void NetworkInteractable::RequsetInteractRPC(std::int32_t, const Caller& caller) {
  if (!View().IsMine()) return;
  View().Call<&NetworkInteractable::ResponseInteractRPC>(To::All, caller.player.number, CanBeUsed());
  View().Call<&NetworkInteractable::SetBusyBuffered>(To::AllKept, true);
}

void NetworkInteractable::ResponseInteractRPC(std::int32_t userId, bool canBeUsed) {
  if (userId == Room::Current().Me().actor.number) Give(canBeUsed && !m_isDestroyed);
}

void NetworkInteractable::OnFrame() {
  if (m_isDestroyed) return;
  m_currentLifeTime += Clock::RealFrameTime();
  if (m_autoDestroy && m_currentLifeTime >= m_lifeTime && View().IsMine()) DestroyRequestRPC();
}

void NetworkInteractable::DestroyRequest() { View().Call<&NetworkInteractable::DestroyRequestRPC>(To::All); }

void NetworkInteractable::DestroyRequestRPC() {
  m_isDestroyed = true;
  if (View().IsMine()) View().DestroyForAll();
}

void NetworkInteractable::OnDestroy() {
  m_isDestroyed = true;
  Give(false);
  Destroyed.Raise(*this);
}

Ref<NetworkInteractable> NetworkInteractionController::Nearest() const {
  const Ref<NetworkInteractable>* nearest = MinBy(m_currentObjects, [this](const Ref<NetworkInteractable>& other) {
    return glm::distance(other->Object().Position(), Object().Position());
  });
  return nearest ? *nearest : nullptr;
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

static const Registered<NetworkInteractable> registered;
static const Registered<NetworkInteractionController> hand;

}  // namespace game
