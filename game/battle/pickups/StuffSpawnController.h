#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Drops pickups onto the ground around itself, for everybody in the room.
class StuffSpawnController final : public BaseGameObject {
 public:
  std::vector<std::int32_t> SpawnStuff(int count);  // their ids; fewer, where there is no ground

  void OnEnable() override;

  static void Fields(auto&& field) {
    using T = StuffSpawnController;
    field(Names<&T::m_radius, &T::m_stuffPrefab, &T::m_startHeight, &T::m_ground>);
  }

 private:
  float m_radius = 0, m_startHeight = 0;  // metres; the height from which the ground is looked for
  Ref<SceneObject> m_stuffPrefab;
  LayerMask m_ground;
};

}  // namespace game
