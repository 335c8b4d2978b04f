#pragma once
#include <type_traits>
#include "engine/core/Scene.h"
#include "game/foundation/BroadcasterEventCodes.h"

namespace game {

// The arguments of one event. Every listener gets a copy of its own and reads it from the start.
// Objects travel as Ref and are read as Ref to any class or interface that they have; all else by its exact type.
class EventParams {
 public:
  EventParams() = default;
  template <class... Arguments>
    requires(sizeof...(Arguments) > 0 && !(std::is_same_v<std::remove_cvref_t<Arguments>, EventParams> || ...))
  EventParams(Arguments&&... arguments);

  template <class T> T Next();                           // another type: T{}, and on it goes to the next one
  template <class T> T ElementAt(unsigned index) const;  // too far: T{} and an error line
  template <class T> T FirstOf() const;
  unsigned Count() const;
};

// Events for whoever listens, called at once and in the order of listening. One table for all, and one for each scene
// object, which ends with the object.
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

// Reached through ControllersManager::Instance().Broadcaster().
class Broadcaster : public Tracked, public IBroadcaster {
 public:
  static void Init();  // start-up hook
  void AddListener(BroadcasterEventCodes, Listener) override;
  void AddListener(SceneObject&, BroadcasterEventCodes, Listener) override;
  void RemoveListener(BroadcasterEventCodes, const Listener&) override;
  void RemoveListener(SceneObject&, BroadcasterEventCodes, const Listener&) override;
  void Invoke(BroadcasterEventCodes, EventParams = {}) override;
  void Invoke(SceneObject&, BroadcasterEventCodes, EventParams = {}) override;
};

}  // namespace game
