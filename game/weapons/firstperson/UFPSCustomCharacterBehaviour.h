#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IPlayerMoveController.h"

namespace game {

// Something of the local player's view that feels how the body moves. Found below the player, active or not.
class UFPSCustomCharacterBehaviour : public BaseGameObject {
 public:
  virtual void OnGrounded(float /*fallTime*/) {}  // seconds
  virtual void OnExplosion(float /*power*/) {}    // it has hurt the player

 protected:
  Ref<IPlayerMoveController> Controller() {
    if (!m_controller) m_controller = Object().FindInParents<IPlayerMoveController>();
    return m_controller;
  }

 private:
  Ref<IPlayerMoveController> m_controller;
};

}  // namespace game
