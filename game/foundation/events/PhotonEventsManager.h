#pragma once
#include <cstdint>
#include <map>

#include "engine/core/Engine.h"
#include "engine/core/Event.h"
#include "engine/net/Calls.h"
#include "engine/net/Room.h"
#include "game/foundation/Game.h"

namespace game {

// An event that clients of a room raise for each other: its code, who may raise it, and what it carries.
template <std::uint8_t EventCode, From Sender, class... Contents> struct PhotonEvent {
  static constexpr std::uint8_t Code = EventCode;
  static constexpr From Right = Sender;
  using Content = NetContent<Contents...>;
  template <class Type> using Passed = std::conditional_t<std::is_trivially_copyable_v<Type>, Type, const Type&>;
  using Listeners = Event<Passed<Contents>..., const Caller&>;
};

// The number of a removed event is never given to another one.
namespace PhotonEventsCode {
using InitializeNetworkObjectPool =
    PhotonEvent<0, From::Master, std::string /*template*/, std::vector<std::int32_t> /*ids*/>;
using ReserveNetworkObject = PhotonEvent<1, From::Anybody, std::string /*template*/, std::int32_t /*id*/,
                                         Actor /*owner*/, Vec3, Quat, Actor /*whom it was wanted for*/>;
using StuffInit = PhotonEvent<2, From::Master, std::vector<std::int32_t> /*ids of pickups*/, std::int32_t /*spawner*/>;
using FreeNetworkObject = PhotonEvent<3, From::Anybody, std::int32_t /*id*/, Actor /*who had it*/>;
using StartOvertime = PhotonEvent<4, From::Master>;
using SpawnRemote =
    PhotonEvent<5, From::Master, std::string /*template*/, std::int32_t /*id*/, Actor /*owner*/, Vec3, Quat>;
using MultipleSpawnRemote =
    PhotonEvent<6, From::Master, std::string, std::vector<std::int32_t>, Actor, std::vector<Vec3>, std::vector<Quat>>;
using RecycleRemote = PhotonEvent<7, From::Master, std::int32_t /*id*/>;
}  // namespace PhotonEventsCode

// Brings the room's events to whoever listens.
class PhotonEventsManager : public Tracked {
 public:
  static void Init();  // start-up hook
  static PhotonEventsManager& Instance();

  PhotonEventsManager();
  template <class Event> void AddListener(typename Event::Listeners::Listener listener) {
    static_cast<void>(isKnown<Event>);
    ListenersOf<Event>() += std::move(listener);
  }
  template <class Event> void RemoveListener(const typename Event::Listeners::Listener& listener) {
    ListenersOf<Event>() -= listener;
  }
  // `about`: the id with which Room::ForgetEvents can later drop the event, if it is kept for players who come later.
  template <class Event, class... A> static void Invoke(To to, int about, const A&... content) {
    Room::Current().Raise(Event::Code, to, Event::Content::Write(content...), about);
  }

  // How to read and deliver an event that something in this program listens to.
  struct Kind {
    NetValues content;  // example values, one of each type that the event carries
    Calls::Outcome (*take)(const NetValues&, const Caller&);
  };
  static std::map<std::uint8_t, Kind>& Known();  // by code

 private:
  template <class Event> static typename Event::Listeners& ListenersOf() {
    static Global<typename Event::Listeners> listeners;
    return *listeners;
  }
  template <class Event> static Calls::Outcome Take(const NetValues& values, const Caller& sender) {
    const auto& listeners = ListenersOf<Event>();
    if (listeners.Count() == 0) return Calls::Outcome::Unknown;
    if (!sender.Has(Event::Right)) return Calls::Outcome::NoRight;
    const auto content = Event::Content::Read(values);
    if (!content) return Calls::Outcome::OtherArguments;
    std::apply([&](const auto&... each) { listeners.Raise(each..., sender); }, *content);
    return Calls::Outcome::Made;
  }
  template <class Event> static inline const bool isKnown =
      Known().try_emplace(Event::Code, Kind{Event::Content::Example(), &Take<Event>}).second;

  void OnRaised(std::uint8_t code, const NetValues& content, const Caller& sender);
};

}  // namespace game
