#pragma once
#include <unordered_map>

#include "engine/core/Engine.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Tells events to whoever listens, called at once and in the order of listening. An event is a struct:
//
//   struct PlayerCreated { IGamePlayerController& player; };
//   Broadcaster::On<PlayerCreated>() += {this, &Radar::OnPlayerCreated};
//   Broadcaster::Raise(PlayerCreated{player});
//
// Its fields are references: none can be left out, and none is copied. Who keeps the event copies what they refer to.
// Main thread only.
struct Broadcaster {
  template <class E> static Event<const E&>& On() {
    static Global<Event<const E&>> listeners;
    return *listeners;
  }
  template <class E> static void Raise(const E& event) { On<E>().Raise(event); }

  // Of one scene object. The listeners end with it.
  template <class E> static Event<const E&>& On(SceneObject& object) {
    auto& all = OfObjects<E>();
    if (!all.contains(object)) std::erase_if(all, [](const auto& entry) { return !entry.first; });
    return all[object];
  }
  template <class E> static void Raise(SceneObject& object, const E& event) {
    const auto listeners = OfObjects<E>().find(object);
    if (listeners != OfObjects<E>().end()) listeners->second.Raise(event);
  }

 private:
  template <class E> static auto& OfObjects() {
    static Global<std::unordered_map<Ref<SceneObject>, Event<const E&>>> listeners;
    return *listeners;
  }
};

}  // namespace game
