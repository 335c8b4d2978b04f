#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/net/NetObject.h"
#include "game/foundation/Game.h"

namespace game {

// A component of objects in NetworkPools. If two clients take an object at once, the later client goes on with `other`.
struct NetPooled {
  virtual ~NetPooled() = default;
  virtual void GoOnAs(SceneObject& other) = 0;
};

// Pools of objects that every client of the room sees, and that are used again instead of being made anew. The master
// makes the objects. Any client takes one when it needs it, and tells the others. This component stands beside the
// scene's ObjectPool; free objects are inactive below it.
class NetworkPools final : public Component {
 public:
  // The master always keeps `size` objects free. Every client must name the same pools: it may become the master.
  static void CreateNetworkPool(std::string_view prefabName, int size);
  static bool IsNetworkPoolExist(std::string_view prefabName);

  // Only the master takes an object for somebody else. Null: there is no such pool, or it is empty at the moment.
  static Ref<NetObject> SpawnNetworkObject(std::string_view prefabName, Vec3 position, Quat rotation, Actor ownerID);
  // Only for the client that controls the object. False: it isn't in use, or somebody else controls it.
  static bool RecycleNetworkObject(NetObject& object);
  static void RecycleNetworkObject(NetObject& object, float delaySeconds);  // unless it is free or used anew by then
  static void RecycleAllNetworkObjects(std::string_view prefabName = {});   // this client's; empty: of every template

  static Event<NetObject&>& SpawnedNetworkObject();  // also raised for objects that other clients take

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&NetworkPools::m_networkStartupPools>); }

 private:
  struct NetworkStartupPool {
    int Size = 0;
    std::string PrefabName;
  };
  struct Pool {
    std::size_t size = 0;
    std::deque<Ref<NetObject>> free;  // in the order in which they became free
  };
  struct Use {
    std::string pool;
    Actor owner;
    bool isMine = false;       // taken by this client
    std::uint64_t number = 0;  // number of this use; no other use has it
  };

  static Ref<NetworkPools> Instance();
  Ref<NetObject> Spawn(std::string_view name, Vec3 position, Quat rotation, Actor owner);
  bool Recycle(NetObject& object);
  std::uint64_t UseOf(const NetObject& object) const;  // number of its present use; 0: free
  static Routine RecycleLater(Ref<NetObject> object, float delaySeconds);

  Routine KeepFilled();
  void Fill(const std::string& name, std::size_t size);
  void Place(NetObject& object, const Use& use, Vec3 position, Quat rotation);
  void Park(NetObject& object, const std::string& name);
  void GoOnWithAnother(NetObject& taken);

  void OnInitialized(const std::string& name, const std::vector<std::int32_t>& ids, const Caller&);
  void OnReserved(const std::string& name, std::int32_t id, Actor owner, Vec3 position, Quat rotation, Actor wanted,
                  const Caller& sender);
  void OnFreed(std::int32_t id, Actor owner, const Caller& sender);

  std::vector<NetworkStartupPool> m_networkStartupPools;
  std::map<std::string, Pool, std::less<>> m_pools;  // by template
  std::map<int, Use> m_used;                         // by network id
  std::uint64_t m_uses = 0;
};

}  // namespace game
