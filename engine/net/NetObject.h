#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Scene.h"
#include "engine/net/Calls.h"
#include "engine/net/Room.h"
#include "engine/net/StateStream.h"
#include "engine/net/Values.h"

namespace engine {

// A component whose state is sent all the time by whoever controls its object. The state has at most 255 bytes, and a
// reader needn't read them all.
struct NetState {
  virtual ~NetState() = default;
  virtual void WriteState(ByteWriter& to) = 0;
  virtual void ReadState(ByteReader& from) = 0;
};

// A component at the root of what NetObject::Create has made. OnNetCreated is called on every client, also on an
// inactive component.
struct NetCreated {
  virtual ~NetCreated() = default;
  virtual void OnNetCreated(const NetValues& data) = 0;
};

// Another player's DestroyForAll doesn't end an object that has this component.
struct NetLasting {
  virtual ~NetLasting() = default;
};

// Metres from the origin, far outside every map. Places beyond it that other players send are refused.
constexpr float FarthestPlace = 10'000;

// An object that all players of a room see. Each client has a copy of its own, all with the same id.
class NetObject final : public Component, public NetCalls {
 public:
  static void Fields(auto&& field) { field(Names<&NetObject::observed, &NetObject::netId, &NetObject::mayGo>); }

  std::vector<std::string> observed;  // types of components on this object whose states are sent, in this order
  int netId = 0;                      // 1 to 99999 for what stands in a scene; in templates 0
  bool mayGo = false;                 // true: DestroyForAll ends this object even if it stands in a scene

  static Ref<NetObject> Find(int netId);
  static int NewId();  // an id that no object in the room has

  // Makes a copy of a template on every client, also on those that enter later. If `owned` is ByMe, all copies end when
  // I leave; anything else only the master can create. Gives none, with an error line, if I may not create it or am in
  // no room.
  static Ref<SceneObject> Create(std::string_view name, Vec3 position, Quat rotation, NetValues data = {},
                                 Owned owned = Owned::ByMe);
  static std::function<Ref<SceneObject>(std::string_view name)>& FindTemplate();  // set by the game

  // Ends the object on every client, with all that was created together with it. Does nothing unless I am the
  // controller.
  void DestroyForAll();

  Actor Owner() const { return m_owner; }  // who created or took it; 0: the room
  Ref<RoomPlayer> Controller() const;      // the owner while it is here, else the master
  bool IsMine() const;                     // I am the controller
  const NetValues& Data() const { return m_data; }

  // Only for objects that are ByWhoNeedsIt. With my own actor I take a free one, with Actor{} I give it back. The
  // master may also do so for others. The change counts here at once; if two players take one object, the server
  // decides.
  void SetOwner(Actor owner);
  bool IsForWhoNeedsIt() const { return m_owned == Owned::ByWhoNeedsIt; }

  // Calls a method of the object on other clients. With All and AllKept it also runs here, inside the call, and so it
  // does with Master and Controller if that is me. With AllInOrder the call comes back from the server, so that
  // everybody gets such calls in the same order. Outside a room nothing happens.
  //
  //   view.Call<&PlayerController::SetHealth>(To::Others, hp, armor);
  template <auto Method, class Receivers, class... A> void Call(const Receivers& to, const A&... arguments) {
    static_cast<void>(isSent<Method>);
    Send(NetCall<Method>::Name, to, NetCall<Method>::Content::Write(arguments...));
  }

  void ListCalls(Calls& calls) override { calls.On<From::Anybody, &NetObject::SendWholeState>(); }

 private:
  friend class NetObjects;

  void Send(std::string_view name, To to, NetValues arguments);
  void Send(std::string_view name, const RoomPlayer& to, NetValues arguments);
  void CallHere(std::string_view name, const NetValues& arguments, const Caller& caller);
  void TakeState(Actor sender, const Bytes& news);
  void AskForState();
  void SendWholeState() { m_written = {}; }

  Actor m_owner;
  Owned m_owned = Owned::ByMe;
  NetValues m_data;
  int m_rootId = 0;  // id of the topmost object that was created with it; 0: it stands in a scene
  StateWriter m_written;
  StateReader m_read;
  Actor m_readFrom;
  double m_nextAsking = 0;
};

}  // namespace engine
