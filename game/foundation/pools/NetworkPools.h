#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/NetObject.h"
#include "game/foundation/Game.h"

namespace game {

// Objects of the room that are used again, for one ObjectPool. The master makes them; every client keeps the same lists of
// free and used ones by telling the others what it takes and gives back.
class NetworkPools : public Tracked {
 public:
  explicit NetworkPools(SceneObject& home);

  void Create(std::string_view name, int size);
  bool Has(std::string_view name) const { return m_free.contains(name); }
  Ref<NetObject> Take(std::string_view name, Vec3 position, Quat rotation, Actor owner);
  bool GiveBack(NetObject& object);  // false: it isn't in use
  void GiveBackAll();

  Event<NetObject&> Taken;  // here or by another client

 private:
  struct Use {
    std::string name;
    Actor owner;
    Actor taker = {};  // who told so; I: 0
  };
  using Free = std::vector<Ref<NetObject>>;

  // What other clients tell.
  void OnCreated(const NetValues& content, Actor sender);
  void OnTaken(const NetValues& content, Actor sender);
  void OnGivenBack(const NetValues& content, Actor sender);
  void OnPlayerLeft(RoomPlayer& player);

  Ref<NetObject> MakeForRoom(std::string_view name, Vec3 position, Quat rotation);
  void Announce(std::string_view name, const Free& created);
  Ref<NetObject> ChooseFor(int id, const std::string& name);
  void Place(NetObject& object, Use use, Vec3 position, Quat rotation);
  void Park(NetObject& object, const std::string& name);

  SceneObject& m_home;
  std::map<std::string, Free, std::less<>> m_free;  // by template name; the one free for longest first
  std::map<int, Use> m_used;                        // by network id
  // Two clients may take the same object at once. Each keeps it, and shows the other's as another free one: its id by the
  // id that the other client uses.
  std::map<int, int> m_substitutes;
};

}  // namespace game
