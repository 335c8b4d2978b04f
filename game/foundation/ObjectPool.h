#pragma once
#include <string_view>
#include <vector>
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class NetObject;
struct Actor;
}  // namespace engine

namespace game {

class NetworkObjectPool;

struct SpawnSettings {
  Ref<SceneObject> parent = {};
  Vec3 position{5000};  // far from everything
  Quat rotation{1, 0, 0, 0};
  bool worldPositionStays = true, setActive = true;
};

// Copies that are used again instead of being made anew. A copy bears its template's name. One pool object stands in each
// battle scene; without one a spawned object is simply made, and a recycled one destroyed.
class ObjectPool {
 public:
  static void CreatePool(const SceneObject& prefab, int size);
  static void CreatePoolIfNotExists(const SceneObject& prefab, int size);
  static bool IsPoolExist(const SceneObject& prefab);

  static SceneObject& Spawn(const SceneObject& prefab, const SpawnSettings& = {});
  template <class T> static T& Spawn(const T& prefab, const SpawnSettings& = {});  // T: a component of the template
  static void Recycle(SceneObject& copy, float delaySeconds = 0);  // a copy that is free already: nothing
  static void RecycleAll(const SceneObject& prefab);
  static bool IsSpawned(const SceneObject& copy);
  static std::vector<Ref<SceneObject>> GetSpawned(const SceneObject& prefab);
  static Ref<SceneObject> FindGameObjectBy(std::string_view prefabName);

  // The same for objects that every client of the room sees.
  static void CreateNetworkPool(std::string_view prefabName, int size);  // master only
  static bool IsNetworkPoolExist(std::string_view prefabName);
  static Ref<NetObject> SpawnNetworkObject(std::string_view prefabName, Vec3 position, Quat rotation, Actor owner);
  static bool RecycleNetworkObject(NetObject&);
  static Event<NetObject&>& SpawnedNetworkObject();  // spawned here or by another client
  static Ref<game::NetworkObjectPool> NetworkObjectPool();
};

}  // namespace game
