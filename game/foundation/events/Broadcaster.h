#pragma once
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Calls whoever listens to an event, at once and in the order of listening. An event is a struct:
//
//   struct PlayerCreated { IGamePlayerController& player; };
//   Broadcaster::On<PlayerCreated>() += {this, &Radar::OnPlayerCreated};
//   Broadcaster::Raise(PlayerCreated{player});
//
// Its fields are references: none can be left out, and none is copied. Whoever keeps an event must copy what its
// fields refer to. Main thread only.
struct Broadcaster {
  template <class E> static Event<const E&>& On() { return Of<E>().global; }
  template <class E> static void Raise(const E& event) { On<E>().Raise(event); }

  // The event as it is raised for one scene object. Its listeners end with that object.
  template <class E> static Event<const E&>& On(SceneObject& object) {
    auto& all = Of<E>().ofObjects;
    if (!all.contains(object)) std::erase_if(all, [](const auto& entry) { return !entry.first; });
    return all[object];
  }
  template <class E> static void Raise(SceneObject& object, const E& event) {
    const auto& all = Of<E>().ofObjects;
    const auto listeners = all.find(object);
    if (listeners != all.end()) listeners->second.Raise(event);
  }

  // Logs who listens to the event of that name, without those who listen to a single scene object.
  static void PrintListenersFor(std::string_view event);
  static void ClearAndRemoveAllListeners();

 private:
  struct Listeners {
    explicit Listeners(std::string_view event);
    virtual ~Listeners() = default;
    virtual std::vector<const Tracked*> Owners() const = 0;  // each listener's owner; null: it has none
    virtual void Clear() = 0;
    const std::string_view event;
  };
  template <class E> struct ListenersTo final : Listeners {
    ListenersTo() : Listeners(NameOf<E>()) {}
    std::vector<const Tracked*> Owners() const override {
      std::vector<const Tracked*> owners;
      global.RaiseEach([&](const auto& listener) {
        if (listener) owners.push_back(listener.Owner());
      });
      return owners;
    }
    void Clear() override {
      global.Clear();
      ofObjects.clear();
    }
    Event<const E&> global;
    std::unordered_map<Ref<SceneObject>, Event<const E&>> ofObjects;
  };
  template <class E> static ListenersTo<E>& Of() {
    static Global<ListenersTo<E>> listeners;
    return *listeners;
  }
  static std::vector<Listeners*>& All();
};

}  // namespace game
