#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/net/Calls.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Effects.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class NetObject;
}

namespace game {

struct IGamePlayerController;

// Hides the thing in the thrower's hand, since it has been thrown. The arm still finishes its movement. Called on all
// clients but the thrower's.
void EmptyHandOf(const IGamePlayerController& thrower);

// A thrown thing. It flies by itself on every client; the thrower's client decides what it touches and when it ends.
class ThrowableObject : public BaseGameObject, public NetCalls, public TriggerEnter {
 public:
  using Needs = Beside<NetObject, Body>;

  bool IsLocal() const;  // this client's player has thrown it
  bool Destroyed() const { return m_destroyed; }

  // Called on the thrower's client. The force acts for a sixtieth of a second at all frame rates.
  virtual void ActivateThrow(Vec3 force);
  void StopForAll();           // makes it stick where it is
  void Destroy(bool isDelay);  // on all clients; isDelay: two frames later, so that earlier calls arrive first

  void OnCreate() override;
  void OnTriggerEnter(Collider& other) override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) { field(Names<&ThrowableObject::trailRenderer, &ThrowableObject::mainObjects>); }

 protected:
  // Called on the thrower's client when the thing has touched something that isn't the thrower.
  virtual void OnLocalCollision(Collider&) {}
  virtual void OnRemoteCollision() {}  // on other clients, when it has touched anything but a player
  virtual void OnThrown() {}           // on every client; from now on it can be seen
  virtual void OnDestroyed() {}        // on every client, before it is gone
  void Show();                         // shows it on this client; for subclasses that move it without ActivateThrow

 private:
  void SetForcePosition(Vec3 position, Vec3 force);
  void StopAllRPC(Vec3 position);
  void OnDestroyRPC();
  void Push(Vec3 force);
  void Stop();
  void ShowMainObjects(bool visible) const;
  Routine Appear();
  Routine EndIfLost();
  Routine DestroyAfter(int frames);

  Ref<TrailRenderer> trailRenderer;
  std::vector<Ref<SceneObject>> mainObjects;  // its visible parts
  bool m_destroyed = false, m_hasLanded = false;
};

}  // namespace game
