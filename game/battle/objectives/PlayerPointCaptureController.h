#pragma once
#include "game/battle/Objectives.h"
#include "game/player/PlayerComponent.h"

namespace game {

// What a player has to do with the control points.
class PlayerPointCaptureController final : public PlayerComponent {
 public:
  // The only one of its team in a point, which is its team's or the other's.
  bool LastPlayerInFriendZone() const;
  bool LastPlayerInEnemyZone() const;

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;

 private:
  Ref<IControlPoint> PointHeldAlone() const;
  void OnOwnerChanged(IControlPoint& point);
};

}  // namespace game
