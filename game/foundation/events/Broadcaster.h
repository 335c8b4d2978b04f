#pragma once
#include <unordered_map>

#include "engine/core/Scene.h"
#include "game/foundation/events/BroadcasterEventCodes.h"
#include "game/foundation/events/EventParams.h"

namespace game {

// Events for whoever listens, called at once and in the order of listening. One table for all, and one for each scene
// object, which ends with the object. Main thread only.
struct IBroadcaster {
  using Listener = Delegate<EventParams>;
  virtual ~IBroadcaster() = default;
  virtual void AddListener(BroadcasterEventCodes, Listener) = 0;
  virtual void AddListener(SceneObject&, BroadcasterEventCodes, Listener) = 0;
  virtual void RemoveListener(BroadcasterEventCodes, const Listener&) = 0;
  virtual void RemoveListener(SceneObject&, BroadcasterEventCodes, const Listener&) = 0;
  virtual void Invoke(BroadcasterEventCodes, EventParams = {}) = 0;
  virtual void Invoke(SceneObject&, BroadcasterEventCodes, EventParams = {}) = 0;
};

// The game's one.
IBroadcaster& Bus();

class Broadcaster : public Tracked, public IBroadcaster {
 public:
  static void Init();  // start-up hook
  void AddListener(BroadcasterEventCodes, Listener) override;
  void AddListener(SceneObject&, BroadcasterEventCodes, Listener) override;
  void RemoveListener(BroadcasterEventCodes, const Listener&) override;
  void RemoveListener(SceneObject&, BroadcasterEventCodes, const Listener&) override;
  void Invoke(BroadcasterEventCodes, EventParams = {}) override;
  void Invoke(SceneObject&, BroadcasterEventCodes, EventParams = {}) override;

 private:
  using Table = std::unordered_map<BroadcasterEventCodes, Event<EventParams>>;
  Table m_forAll;
  std::unordered_map<Ref<SceneObject>, Table> m_forObjects;
};

}  // namespace game
