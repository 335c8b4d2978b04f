#include <algorithm>
#include <vector>

#include "engine/assets/Record.h"
#include "game/battle/IBattleModeController.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/meta/GameModeType.h"

namespace game {
namespace {

// Switches the objects of a map on or off, as the battle's mode needs them.
class ObjectAvailabilityController final : public BaseGameObject {
 public:
  void OnStart() override {
    using Mode = IBattleModeController;
    ControllersManager::Instance().GetControllerOrWait<Mode>(
        {this, [this](Ref<Mode> mode) { Choose(mode->CurrentMode()); }});
  }

  static void Fields(auto&& field) { field(Names<&ObjectAvailabilityController::m_objectAvailabilityDatas>); }

 private:
  struct ObjectAvailabilityData {
    std::vector<GameModeType> mode;
    std::vector<Ref<SceneObject>> objects;
  };

  void Choose(GameModeType mode) const {
    for (const ObjectAvailabilityData& data : m_objectAvailabilityDatas) {
      for (const Ref<SceneObject>& object : data.objects) {
        if (object) object->SetActive(std::ranges::count(data.mode, mode) > 0);
      }
    }
  }

  std::vector<ObjectAvailabilityData> m_objectAvailabilityDatas;
};

const Registered<ObjectAvailabilityController> registered;

}  // namespace
}  // namespace game
