#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <tuple>
#include <utility>

#include "engine/net/Values.h"

// What the room service and its clients say to each other. A packet is one byte `Op` and values.
//
//   Op      client sends                                             server sends
//   Hello   version                                                  (Welcome) user id, time
//   Enter   Enter, room, most, open, visible, properties, my name,   (Refused) Enter, why
//           my properties                                            (Entered) room, me, master, most, open, visible,
//                                                                    properties; after a Player for each one there
//   Leave                                                            the same
//   Room    changed properties, open, visible                        S, the same
//   Player  name, changed properties                                 actor, user id, name, properties: new, or changed
//   Master  actor                                                    actor
//   Gone                                                             actor
//   Event   about which id or 0, To, actor or 0, code, content       S, the same
//   Spawn   ids, Owned, template, position, rotation, data           S, the same
//   Destroy id                                                       S, the same
//   Call    id, To, actor or 0, name, arguments                      S, the same
//   Forget  id                                                       (drops the sender's kept events about id; for the
//                                                                    master everybody's)
//   Owner   id, actor                                                S, the same
//   Clock   my time                                                  your time, server's time
//   State   see StateStream.h                                        actor (by AppendCount), then what the client sent
//
// S is what the server knows of the sender: actor, time, stamp. States, and the client's clocks, travel as
// Channel::Newest. Lists inside of lists travel as Bytes, properties as key, value, key, value; a property without a
// value is removed.
namespace engine {

enum class Op : std::uint8_t {
  Hello,
  Enter,
  Leave,
  Room,
  Player,
  Master,
  Event,
  Spawn,
  Destroy,
  Call,
  Forget,
  Owner,
  Clock,
  State,
  Welcome,
  Refused,
  Entered,
  Gone
};

enum class Enter : std::uint8_t { Create, Join, JoinOrCreate, Random };

// Who controls a created object. ByMe: the player who created it. ByRoom: whoever is the master at the moment; only the
// master can create it. ByWhoNeedsIt: like ByRoom, but any player may take it while it is free, and give it back.
enum class Owned : std::uint8_t { ByMe, ByRoom, ByWhoNeedsIt };

// Who gets a call or an event. InOrder: the sender gets it back from the server, like everybody else, so that all get
// such calls in the same order. Kept: the server also sends it to players who enter later.
enum class To : std::uint8_t { Others, All, AllInOrder, Master, Controller, OthersKept, AllKept, AllInOrderKept };

// Bits that tell what the sender was when its packet passed the server.
struct Stamp {
  static constexpr std::uint8_t Controller = 1, Master = 2;
};

// Objects of a scene have ids from 1 to 99999. What an actor creates has ids above its number times IdsPerActor: those
// of actor 2 begin with 200001.
constexpr std::int32_t IdsPerActor = 100000;

// The property of a room that names the scene which everybody there has open.
constexpr auto LevelProperty = "level";

constexpr std::size_t LargestPacket = 256 * 1024;

template <class... Values> std::string MakePacket(Op op, Values&&... values) {
  std::string packet(1, static_cast<char>(op));
  Write({NetValue(std::forward<Values>(values))...}, packet);
  return packet;
}

// The values with their C++ types, if they are of exactly these kinds; else none.
template <class... Kinds> std::optional<std::tuple<Kinds...>> Match(const NetValues& values) {
  return [&]<std::size_t... I>(std::index_sequence<I...>) -> std::optional<std::tuple<Kinds...>> {
    if (values.size() != sizeof...(Kinds) || !(std::holds_alternative<Kinds>(values[I]) && ...)) return std::nullopt;
    return std::tuple<Kinds...>(std::get<Kinds>(values[I])...);
  }(std::index_sequence_for<Kinds...>{});
}

Bytes Nest(const NetValues& values);
std::optional<NetValues> Unnest(const Bytes& bytes);
Bytes NestProperties(const Properties& properties);
std::optional<Properties> UnnestProperties(const Bytes& bytes);

// Takes over the changed properties. One without a value is removed.
void Change(Properties& properties, const Properties& changed);

}  // namespace engine
