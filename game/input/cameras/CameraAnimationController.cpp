#include "engine/animation/Animator.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {
namespace {

// Lets the local player begin each life looking straight ahead.
class CameraAnimationController final : public PlayerComponent {
 public:
  void OnPlayerInitialized() override {
    if (!Controller()->IsCurrentPlayer()) return;
    const auto player = Object().Find<IGamePlayerController>();
    const Ref<CameraInfoModel> rig = player->CameraInfo();
    player->LocalPlayerRespawned += {this, [rig, ahead = rig->cameraHolder->LocalRotation()] {
                                       if (rig->cameraAnimator) rig->cameraAnimator->Rebind();
                                       rig->cameraHolder->SetLocalRotation(ahead);
                                     }};
  }
};
const Registered<CameraAnimationController> registered;

}  // namespace
}  // namespace game
