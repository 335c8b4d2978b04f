#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/meta/GameModeType.h"

namespace game {

// Leaves of a map what the battle's mode needs.
class ObjectAvailabilityController final : public BaseGameObject {
 public:
  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&ObjectAvailabilityController::m_objectAvailabilityDatas>); }

 private:
  struct ObjectAvailabilityData {
    std::vector<GameModeType> mode;
    std::vector<Ref<SceneObject>> objects;
  };
  void Choose(GameModeType mode) const;

  std::vector<ObjectAvailabilityData> m_objectAvailabilityDatas;
};

}  // namespace game
