#pragma once
#include "engine/assets/Curve.h"
#include "engine/physics/CharacterController.h"
#include "game/battle/objects/JumpPadController.h"

namespace game {

// Carries a player's feet along an arc, and then ends. What is in the way stops the player, not the time.
class ForceJumpPadController final : public BaseGameObject {
 public:
  struct Route {
    JumpArc points;
    float speed = 1;
    Curve curve;
    Delegate<> onDestroy;
  };
  void SetRoute(Route route);

  void OnCreate() override;
  void OnFrame() override;

 private:
  Vec3 Feet() const;

  Route m_route;
  Ref<CharacterController> m_body;
  float m_progress = 0;  // in points
  Vec3 m_beside{0};      // where it was to the first point
};

}  // namespace game
