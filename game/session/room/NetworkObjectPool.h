#pragma once
#include <optional>
#include <vector>

#include "engine/core/Scene.h"
#include "engine/net/Calls.h"
#include "game/foundation/Game.h"

namespace game {

// Takes copies from the scene's ObjectPool on all clients at once. The other clients find the template by its name, so
// it must have a pool on each of them.
class NetworkObjectPool final : public Component {
 public:
  struct NetworkObjectData {
    Ref<SceneObject> Obj;
    int Id = 0;  // the same on every client
    Actor OwnerId;
    int First = 0;  // id of the first copy from the same call; the room keeps the events about them all under it
  };

  static Ref<NetworkObjectPool> Instance();  // none: the scene has no ObjectPool

  NetworkObjectData Spawn(const SceneObject& prefab, Vec3 position = Vec3{0}, Quat rotation = {1, 0, 0, 0},
                          Actor owner = {});
  // If there are fewer `positions` or `rotations` than copies, the last copies stand at zero, or unturned.
  std::vector<NetworkObjectData> MultipleSpawn(const SceneObject& prefab, int count,
                                               const std::vector<Vec3>& positions = {},
                                               const std::vector<Quat>& rotations = {}, Actor owner = {});
  void Recycle(SceneObject& copy);  // does nothing with copies of other pools

  std::optional<NetworkObjectData> FindDataBy(int id) const;
  std::optional<NetworkObjectData> GetData(const SceneObject& copy) const;

  void OnCreate() override;

 private:
  bool MaySpawn(const std::vector<std::int32_t>& ids, const Caller& sender) const;
  void OnSpawned(const std::string& prefabName, std::int32_t id, Actor owner, Vec3 position, Quat rotation,
                 const Caller&);
  void OnMultipleSpawned(const std::string& prefabName, const std::vector<std::int32_t>& ids, Actor owner,
                         const std::vector<Vec3>& positions, const std::vector<Quat>& rotations, const Caller&);
  void OnRecycled(std::int32_t id, const Caller&);

  const NetworkObjectData& Take(const SceneObject& prefab, const NetworkObjectData& data, Vec3 position, Quat rotation);
  void TakeRemote(std::string_view prefabName, const NetworkObjectData& data, Vec3 position, Quat rotation);

  std::vector<NetworkObjectData> m_spawned;
};

}  // namespace game
