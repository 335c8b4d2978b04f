#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "engine/net/Values.h"

namespace engine {

enum class To : std::uint8_t {
  Others,
  All,
  AllInOrder,
  Master,
  Controller,
  OthersKept,
  AllKept,
  AllInOrderKept
};  // Kept: later joiners get it too
struct RoomPlayer : Tracked {
  Actor actor;
  std::string userId, name;
  Properties properties;
};  // read only
struct RoomSettings {
  int most = 8;
  bool open = true, visible = true;
  Properties properties = {};
};
class Room {  // the client's end of the room service
 public:
  static Room& Current();
  enum class State {
    Offline,
    Connecting,
    Lounge,
    Entering,
    Inside,
    Leaving
  };  // Lounge: connected and in no room, "connected to master"
  State Now() const;
  bool IsReady() const;  // Lounge or Inside: "connected and ready"
  // Each says whether it was accepted. What came of it follows as an event, never inside the call (rule 9).
  bool Connect(std::string version);
  void Disconnect();  // clients of different versions never meet. Connected already: accepted
  bool Create(std::string name, RoomSettings);
  bool Join(std::string name);
  bool JoinOrCreate(std::string name, RoomSettings);
  bool JoinRandom(Properties wanted, int most);
  bool Leave();  // most 0: any
  Event<> Connected, CameToLounge, Entered, CreateFailed, JoinFailed, RandomJoinFailed;
  Event<int> ConnectFailed, Lost;  // a number of DisconnectCause

  const std::string& Name() const;
  const RoomSettings& Settings() const;  // outside: empty
  void SetProperties(Properties changed);
  void SetOpen(bool);
  void SetVisible(bool);
  RoomPlayer& Me();  // always there; its actor stays until the next room
  void SetMyName(std::string);
  void SetMyProperties(Properties changed);
  void ClearMyProperties();                      // also before entering
  std::vector<Ref<RoomPlayer>> Players() const;  // me too, by actor
  Ref<RoomPlayer> Player(Actor) const;
  Ref<RoomPlayer> Master() const;
  bool IsMaster() const;
  void SetMaster(RoomPlayer&);
  Event<RoomPlayer&> PlayerEntered, PlayerLeft, PlayerChanged, MasterSwitched;  // PlayerChanged: properties, mine too

  void Raise(std::uint8_t code, To, NetValues content);
  Event<std::uint8_t, const NetValues&, Actor> Raised;
  bool followLevel = false;  // "automatic scene synchronisation"
  std::shared_ptr<SceneLoad> LoadLevel(std::string_view scene);
  Event<std::shared_ptr<SceneLoad>> LevelLoading;  // here or as a follower; none: there is nothing to load
  double Time() const;
  int Ping() const;  // room clock in seconds; round trip in ms
  void Flush();      // what waits leaves now
  float packetsPerSecond = 15, statesPerSecond = 10;
  struct {
    std::uint64_t sent = 0, received = 0;
  } traffic;
};

}  // namespace engine
