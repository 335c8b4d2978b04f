#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IPlayerMoveController.h"

namespace game {

// A part of the local player's view that reacts to how the body moves. OnGrounded and OnExplosion are called even while
// its object is inactive.
class UFPSCustomCharacterBehaviour : public BaseGameObject {
 public:
  virtual void OnGrounded(float /*fallTime*/) {}  // seconds that the fall took
  virtual void OnExplosion(float /*power*/) {}    // an explosion has hurt the player

 protected:
  Ref<IPlayerMoveController> Controller() {
    if (!m_controller) m_controller = Object().FindInParents<IPlayerMoveController>();
    return m_controller;
  }

 private:
  Ref<IPlayerMoveController> m_controller;
};

}  // namespace game
