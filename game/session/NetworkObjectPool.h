#pragma once
#include <vector>
#include "engine/core/Scene.h"
#include "engine/net/Values.h"
#include "game/foundation/Game.h"

namespace game {

// Pooled copies that the other clients see too. They find the template by its name.
class NetworkObjectPool : public Tracked {
 public:
  static Ref<NetworkObjectPool> Instance();  // of the scene's ObjectPool; ends with it
  struct NetworkObjectData {
    Ref<SceneObject> Obj;
    int Id = 0;  // the same on every client
    Actor OwnerId;
  };
  NetworkObjectData Spawn(const SceneObject& prefab, Vec3 position, Quat rotation, Actor owner = {});
  std::vector<NetworkObjectData> MultipleSpawn(const SceneObject& prefab, int count, const std::vector<Vec3>& positions,
                                               const std::vector<Quat>& rotations, Actor owner = {});
  void Recycle(SceneObject&);
  const NetworkObjectData* FindDataBy(int id) const;
  const NetworkObjectData* GetData(const SceneObject&) const;
};

}  // namespace game
