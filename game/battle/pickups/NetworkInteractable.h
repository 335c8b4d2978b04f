#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Collider.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Something that only the first player who asks may use. The client that controls it decides who is first, and removes
// it after a while.
class NetworkInteractable final : public BaseGameObject, public NetCalls {
 public:
  using Needs = Beside<NetObject>;
  using Answer = Delegate<bool>;  // whether this client's player may use the object

  void RequestInteract(Answer answer);  // always answers; an older request that is open gets a no
  void DestroyRequest();
  bool CanBeUsed() const { return !m_isDestroyed && !m_isBusy; }
  Event<NetworkInteractable&> Destroyed;

  void OnFrame() override;
  void OnDestroy() override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) {
    field(Names<&NetworkInteractable::m_lifeTime, &NetworkInteractable::m_autoDestroy>);
  }

 private:
  NetObject& View() const { return *Object().Find<NetObject>(); }
  void Give(bool canBeUsed);

  void RequsetInteractRPC(std::int32_t userId, const Caller& caller);
  void ResponseInteractRPC(std::int32_t userId, bool canBeUsed);
  void SetBusyBuffered(bool isBusy) { m_isBusy = isBusy; }
  void DestroyRequestRPC();

  float m_lifeTime = 10;  // real seconds until it is removed, if m_autoDestroy
  bool m_autoDestroy = true;

  float m_currentLifeTime = 0;
  bool m_isBusy = false, m_isDestroyed = false;
  Answer m_pending;
};

// Knows the usable things that its trigger touches. Works only on the client that controls its object.
class NetworkInteractionController final : public BaseGameObject, public TriggerEnter, public TriggerExit {
 public:
  using Needs = Beside<NetObject>;

  Ref<NetworkInteractable> Nearest() const;  // null: nothing is near
  Event<NetworkInteractable&> PeekInteractableObject, LostInteractableObject;

  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;

 private:
  void Remove(NetworkInteractable& interactable);

  std::vector<Ref<NetworkInteractable>> m_currentObjects;
};

}  // namespace game
