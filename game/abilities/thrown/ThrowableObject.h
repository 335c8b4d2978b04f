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

// What others see in its hand has left it; its movement goes on.
void EmptyHandOf(const IGamePlayerController& thrower);

// Something that was thrown. Every client lets it fly by itself; the thrower's decides what it touches and when it ends.
class ThrowableObject : public BaseGameObject, public NetCalls, public TriggerEnter {
 public:
  using Needs = Beside<NetObject, Body>;

  bool IsLocal() const;  // the thrower's is this client
  bool Destroyed() const { return m_destroyed; }

  // By the thrower. A force counts for a sixtieth of a second, whatever the frame rate. An override calls this one.
  virtual void ActivateThrow(Vec3 force);
  void StopForAll();           // it sticks where it is
  void Destroy(bool isDelay);  // for everybody; delayed: once its last deeds are told

  void OnCreate() override;
  void OnTriggerEnter(Collider& other) override;
  void ListCalls(Calls& calls) override;

  static void Fields(auto&& field) { field(Names<&ThrowableObject::trailRenderer, &ThrowableObject::mainObjects>); }

 protected:
  // On the thrower's client: it has touched something that isn't the thrower.
  virtual void OnLocalCollision(Collider&) {}
  virtual void OnRemoteCollision() {}  // on the others': it has touched the map
  virtual void OnThrown() {}           // everywhere; from now on it can be seen
  virtual void OnDestroyed() {}        // everywhere, before it is gone
  void Show();                         // here; who flies by itself calls it as it starts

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
  std::vector<Ref<SceneObject>> mainObjects;  // what is seen of it
  bool m_destroyed = false, m_hasLanded = false;
};

}  // namespace game
