#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"
#include "engine/net/Room.h"
#include "engine/net/Values.h"

namespace engine {

enum class From : std::uint8_t { Anybody, Controller, Master };  // who may send a call
struct Caller {
  Actor player;
  double time = 0;
  bool controller = false, master = false;
};  // what it was when it sent
struct NetCalls {
  virtual void ListCalls(class Calls& calls) = 0;
};  // a component hears what it inherits
struct NetState {
  virtual void WriteState(ByteWriter&) = 0;
  virtual void ReadState(ByteReader&) = 0;
};
struct NetCreated {
  virtual void OnNetCreated(const NetValues& data) = 0;
};
class Calls {  // calls.On("SetHealth", &PlayerController::SetHealth, From::Controller);
 public:       // the method may be virtual; a last parameter `const Caller&` is filled in
  template <class T, class R, class... A> void On(std::string_view name, R (T::*method)(A...), From = From::Anybody);
};
enum class Owned { ByMe, ByRoom };
class NetObject final : public Component {  // "networked object", "networked view"
 public:
  std::vector<std::string> observed;  // field: types of components beside it whose states are sent, in this order
  int netId = 0;                      // field: 1 to 99999 for what stands in a scene; in templates 0
  static Ref<NetObject> Find(int netId);
  static int NewId();  // NewId: used by nobody else in the room
  static Ref<SceneObject> Create(std::string_view name, Vec3 position, Quat rotation, NetValues data = {},
                                 Owned = Owned::ByMe);
  static std::function<Ref<SceneObject>(std::string_view name)>&
  FindTemplate();  // the game puts its resource manager here
  void DestroyForAll();
  Actor Owner() const;
  Ref<RoomPlayer> Controller() const;
  bool IsMine() const;  // rule 15
  void SetOwner(Actor, bool tellOthers = true);
  const NetValues& Data() const;
  template <class... A>
  void Call(std::string_view name, To, const A&... arguments);  // runs here too where rule 18 says so
  template <class... A> void Call(std::string_view name, const RoomPlayer& to, const A&... arguments);
  void ForgetCalls();  // its kept calls
};

}  // namespace engine
