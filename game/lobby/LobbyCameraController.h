#pragma once
#include "game/foundation/BaseGameObject.h"

namespace game {

// Follows the player's character through the lobby.
class LobbyCameraController : public BaseGameObject {
 public:
  static Ref<LobbyCameraController> Current();
  void SetOrbitState();
  void SetCharacterEditorState();
  bool InTransition() const;
  Vec3 DesiredMoveDirection() const;  // forward, on the ground
  Quat ZeroOffsetRotation() const;    // its yaw alone
};

}  // namespace game
