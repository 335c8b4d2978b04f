#include "engine/animation/Animator.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"

namespace game {
namespace {

// Lets the local player begin each life looking straight ahead. At a death, the view stops swaying from steps.
class CameraAnimationController final : public PlayerComponent {
 public:
  void OnPlayerInitialized() override {
    if (!Controller()->IsCurrentPlayer()) return;
    const auto player = Object().Find<IGamePlayerController>();
    const Ref<CameraInfoModel> rig = player->CameraInfo();
    const auto motion = rig->cameraRunShake->FindInParents<UFPSCustomCharacterBehaviour>();
    player->LocalPlayerStartDying += {this, [motion](const auto&) { motion->Enable(false); }};
    player->LocalPlayerRespawned += By(this, [rig, motion, ahead = rig->cameraHolder->LocalRotation()] {
      motion->Enable(true);
      if (rig->cameraAnimator) rig->cameraAnimator->Rebind();
      rig->cameraHolder->SetLocalRotation(ahead);
    });
  }
};
const Registered<CameraAnimationController> registered;

}  // namespace
}  // namespace game
