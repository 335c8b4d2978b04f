#include "engine/animation/Animator.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {
namespace {

// Lets the local player begin each life looking straight ahead.
class CameraAnimationController final : public PlayerComponent {
 public:
  Routine InitializationImpl() override { co_await nextFrame(); }
  void OnPlayerInitialized() override {
    if (!Controller()->IsCurrentPlayer()) return;
    m_player = Object().Find<IGamePlayerController>();
    m_cameraHolder = m_player->CameraInfo()->cameraHolder;
    m_targetAnimator = m_player->CameraInfo()->cameraAnimator;
    m_holderOriginalRotation = m_cameraHolder->LocalRotation();
    m_player->LocalPlayerRespawned += {this, &CameraAnimationController::OnLocalPlayerRespawned};
  }
  void OnPlayerUnInitialized() override {
    if (m_player) m_player->LocalPlayerRespawned -= {this, &CameraAnimationController::OnLocalPlayerRespawned};
  }

 private:
  void OnLocalPlayerRespawned(IGamePlayerController&) {
    if (m_targetAnimator) m_targetAnimator->Rebind();
    m_cameraHolder->SetLocalRotation(m_holderOriginalRotation);
  }

  Ref<IGamePlayerController> m_player;
  Ref<SceneObject> m_cameraHolder;
  Ref<Animator> m_targetAnimator;
  Quat m_holderOriginalRotation{1, 0, 0, 0};
};
const Registered<CameraAnimationController> registered;

}  // namespace
}  // namespace game
