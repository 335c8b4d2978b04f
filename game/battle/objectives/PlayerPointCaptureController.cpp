#include "game/battle/objectives/PlayerPointCaptureController.h"

#include "game/battle/objectives/Zone.h"
#include "game/battle/score/KillsController.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

std::vector<Ref<IControlPoint>> Points() {
  const auto all = FindController<IControlPointCollection>();
  return all ? all->ControlPoints() : std::vector<Ref<IControlPoint>>();
}

}  // namespace

Routine PlayerPointCaptureController::InitializationImpl() { co_return; }

void PlayerPointCaptureController::OnPlayerInitialized() {
  if (!Controller()->IsCurrentPlayer()) return;
  for (const Ref<IControlPoint>& point : Points()) {
    point->OwnerChanged += {this, &PlayerPointCaptureController::OnOwnerChanged};
  }
}

void PlayerPointCaptureController::OnOwnerChanged(IControlPoint& point) {
  const Ref<PlayerModel> me = Controller()->CurrentPlayerModel();
  if (!point.Crowd().hasLocalPlayer || point.CurrentOwner() != me->Team) return;
  Object().Find<KillsController>()->AnnounceCapture();
}

Ref<IControlPoint> PlayerPointCaptureController::PointHeldAlone() const {
  const Ref<PlayerModel> me = Controller()->CurrentPlayerModel();
  for (const Ref<IControlPoint>& point : Points()) {
    if (point->IsInside(Object().Position()) && point->Crowd().Of(me->Team) == 1) return point;
  }
  return nullptr;
}

bool PlayerPointCaptureController::LastPlayerInFriendZone() const {
  const Ref<IControlPoint> point = PointHeldAlone();
  return point && point->CurrentOwner() == Controller()->CurrentPlayerModel()->Team;
}

bool PlayerPointCaptureController::LastPlayerInEnemyZone() const {
  const Ref<IControlPoint> point = PointHeldAlone();
  return point && point->CurrentOwner() != Team::none &&
         point->CurrentOwner() != Controller()->CurrentPlayerModel()->Team;
}

static const Registered<PlayerPointCaptureController> registered;

}  // namespace game
