#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class NetObject;
struct Actor;
}  // namespace engine

namespace game {

class LocalPools;
class NetworkPools;

struct SpawnSettings {
  Ref<SceneObject> parent = {};
  Vec3 position{5000};  // below the parent; by default far from everything
  Quat rotation{1, 0, 0, 0};
  bool worldPositionStays = true;  // the copy keeps its size in the world, not the one below its parent
  bool setActive = true;
};

// Copies that are used again instead of being made anew. A copy bears its template's name. One pool object stands in each
// battle scene; without one a spawned object is simply made, and a recycled one destroyed.
class ObjectPool final : public Component {
 public:
  static Ref<ObjectPool> Instance();  // of the scenes that are open; none: there is none

  static void CreatePool(const SceneObject& prefab, int size);  // has one already: nothing

  static SceneObject& Spawn(const SceneObject& prefab, const SpawnSettings& settings = {});
  template <class T> static T& Spawn(const T& prefab, const SpawnSettings& settings = {});  // T: a component of it
  // In game time; a copy that is free by then, or used by somebody else, is left alone.
  static void Recycle(SceneObject& copy, float delaySeconds = 0);
  static void RecycleAll(const SceneObject& prefab);
  static void RecycleAll();  // those that the room shares too
  static bool IsSpawned(const SceneObject& copy);
  static std::vector<Ref<SceneObject>> GetSpawned(const SceneObject& prefab);
  static Ref<const SceneObject> FindGameObjectBy(std::string_view prefabName);

  // The same for objects that every client of the room sees. Outside a room there are none.
  static void CreateNetworkPool(std::string_view prefabName, int size);  // master only
  static Ref<NetObject> SpawnNetworkObject(std::string_view prefabName, Vec3 position, Quat rotation, Actor owner);
  static bool RecycleNetworkObject(NetObject&);      // false: it wasn't in use
  static Event<NetObject&>& SpawnedNetworkObject();  // spawned here or by another client

  ObjectPool();
  ~ObjectPool() override;
  void OnCreate() override;
  void OnStart() override;

  static void Fields(auto&& field) {
    field(Names<&ObjectPool::m_startupPoolMode, &ObjectPool::m_startupPools, &ObjectPool::m_networkStartupPools>);
  }

 private:
  enum class StartupPoolMode { WhenCreated, WhenStarted, CallManually };
  struct StartupPool {
    int Size = 0;
    Ref<SceneObject> Prefab;
    static void Fields(auto&& field) { field(Names<&StartupPool::Size, &StartupPool::Prefab>); }
  };
  struct NetworkStartupPool {
    int Size = 0;
    std::string PrefabName;
    static void Fields(auto&& field) { field(Names<&NetworkStartupPool::Size, &NetworkStartupPool::PrefabName>); }
  };
  void CreateStartupPools();
  Routine RecycleLater(Ref<SceneObject> copy, float delaySeconds);
  static Routine DestroyLater(Ref<SceneObject> copy, float delaySeconds);

  StartupPoolMode m_startupPoolMode = StartupPoolMode::WhenCreated;
  std::vector<StartupPool> m_startupPools;
  std::vector<NetworkStartupPool> m_networkStartupPools;
  std::unique_ptr<LocalPools> m_local;
  std::unique_ptr<NetworkPools> m_network;
};

template <class T> T& ObjectPool::Spawn(const T& prefab, const SpawnSettings& settings) {
  return *Spawn(prefab.Object(), settings).template Find<T>();
}

}  // namespace game
