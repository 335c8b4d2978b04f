#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "engine/net/Link.h"
#include "engine/net/Values.h"
#include "engine/net/Wire.h"
#include "engine/net/room/RoomClock.h"

namespace engine {

struct Caller;

// A player in my room. Only for reading.
struct RoomPlayer : Tracked {
  Actor actor;
  std::string userId, name;
  Properties properties;

 private:
  friend class Room;
};

struct RoomSettings {
  int most = 8;  // players
  bool open = true, visible = true;
  Properties properties = {};
};

// The client's end of the room service, which is at "server://rooms".
class Room {
 public:
  enum class State { Offline, Connecting, Lounge, Entering, Inside, Leaving };  // Lounge: connected and in no room

  static Room& Current();

  State Now() const { return m_state; }
  bool IsReady() const { return m_state == State::Lounge || m_state == State::Inside; }

  // Requests to the room service. Each returns false, and does nothing, if the present state doesn't allow it. What
  // becomes of an allowed one is told by an event, never inside the call. Connect leads to Connected and CameToLounge,
  // Leave to CameToLounge, the others to Entered. Failures have events of their own.
  bool Connect(std::string version);  // clients of different versions never meet; true if already connected
  bool Create(std::string name, RoomSettings settings);
  bool Join(std::string name);  // also an invisible room
  bool JoinOrCreate(std::string name, RoomSettings settings);
  bool JoinRandom(Properties wanted, int most);  // the room is for exactly `most` players; 0: for any number
  bool Leave();
  void Disconnect();  // at once, without any event

  Event<> Connected, CameToLounge, Entered;
  Event<> CreateFailed, JoinFailed, RandomJoinFailed;  // the client is back in the lounge then
  // Gives a number of the game's DisconnectCause. The room is Offline then; its objects stay in the scene.
  Event<int> ConnectFailed, Lost;

  const std::string& Name() const { return m_name; }
  const RoomSettings& Settings() const { return m_settings; }
  // Changes of the room count here at once. A property without a value is removed.
  void SetProperties(Properties changed);
  void SetOpen(bool open);
  void SetVisible(bool visible);

  RoomPlayer& Me() { return m_me; }  // valid in every state; outside a room it has the last room's actor
  void SetMyName(std::string name);
  void SetMyProperties(Properties changed);
  void ClearMyProperties();

  std::vector<Ref<RoomPlayer>> Players();  // me included, sorted by actor
  Ref<RoomPlayer> Player(Actor actor);
  Ref<RoomPlayer> Master() { return Player(m_master); }
  bool IsMaster() const { return m_state == State::Inside && m_master == m_me.actor; }
  void SetMaster(RoomPlayer& player);  // only the master may call it

  Event<RoomPlayer&> PlayerEntered, PlayerLeft;
  Event<RoomPlayer&> PlayerChanged;  // name or properties have changed, mine too
  Event<RoomPlayer&> MasterSwitched;

  // `about` is any id that the caller chooses. ForgetEvents makes the server forget the kept events that were raised
  // with it.
  void Raise(std::uint8_t code, To to, NetValues content, std::int32_t about = 0);
  void ForgetEvents(std::int32_t about);
  Event<std::uint8_t, const NetValues&, const Caller&> Raised;

  // Loads the scene in place of all open ones. Meanwhile messages of other players wait.
  std::shared_ptr<SceneLoad> LoadLevel(std::string_view scene);
  Event<std::shared_ptr<SceneLoad>> LevelLoading;  // raised by LoadLevel; null: there is no such scene

  double Time() const { return m_clock.Time(); }  // the room's clock, in seconds; the same for everybody
  int Ping() const { return m_clock.Ping(); }     // in ms
  void Flush();                                   // sends what waits

  float packetsPerSecond = 15, statesPerSecond = 10;
  struct {
    std::uint64_t sent = 0, received = 0;  // bytes
  } traffic;

 private:
  friend struct Network;
  friend class NetObject;
  friend class NetObjects;

  // Called by Network, once a frame.
  void Receive();
  void Send();

  void Say(std::string packet, Channel channel = Channel::Ordered);
  bool Enter(engine::Enter how, std::string name, RoomSettings settings);

  void Collect();
  void Take(const std::string& packet);
  void TakeFromRoom(Op op, const NetValues& values);
  void TakeWelcome(const NetValues& values);
  void TakeRefusal(const NetValues& values);
  void TakeEntered(const NetValues& values);
  void TakePlayer(const NetValues& values);
  void TakeMaster(const NetValues& values);
  void TakeGone(const NetValues& values);
  void TakeSettings(const NetValues& values);
  void TakeEvent(const NetValues& values, const Caller& sender);
  void TakeStates(std::string_view body);
  void CheckLink();
  void GoOffline();
  void ForgetRoom();

  void SayMyChange(Properties changed);
  void SaySettings(Properties changed);
  bool IsLevelLoading() const;
  void GiveLevelUp();

  State m_state = State::Offline;
  std::unique_ptr<Link> m_link;
  std::deque<std::string> m_arrived;  // received packets that Take has yet to read
  std::vector<Packet> m_waiting;      // packets that the next Flush sends
  double m_nextPackets = 0, m_nextStates = 0, m_nextClock = 0;
  RoomClock m_clock;

  std::string m_name;
  RoomSettings m_settings;
  Actor m_master;
  RoomPlayer m_me;
  bool m_haveIChanged = false;
  std::map<Actor, std::unique_ptr<RoomPlayer>> m_others;
  std::vector<std::unique_ptr<RoomPlayer>> m_former;  // of a room left in this frame: listeners may still use them

  std::weak_ptr<SceneLoad> m_level;  // the last load that was started
  bool m_isLevelNew = false;         // the level's objects haven't started yet
};

}  // namespace engine
