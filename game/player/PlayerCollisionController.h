#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct ISceneController;
struct PlayerCollisionSettingsContainer;

// Whom the local player's character runs into. In the lobby nobody, as soon as a crowd stands about it. The rules are
// set for whole layers, so they count for everybody here.
class PlayerCollisionController final : public BaseGameObject {
 public:
  void OnStart() override;
  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&PlayerCollisionController::m_preset>); }

 private:
  bool IsInCrowd() const;

  Ref<PlayerCollisionSettingsContainer> m_preset;
  Ref<ISceneController> m_scene;
};

}  // namespace game
