#pragma once
#include "game/foundation/BaseGameObject.h"

namespace game {

class PhotonTransformViewCustom;
class PlayerMoveController;
class AnimationSyncController;
struct IGamePlayerController;

// Shows how other players walk and look around, as their clients tell it. PlayerMoveController adds it.
class ThirdPersonGait final : public BaseGameObject {
 public:
  void Show();  // called in each frame
  void OnCreate() override;

 private:
  void Look();

  Ref<IGamePlayerController> m_player;
  Ref<PlayerMoveController> m_mover;
  Ref<AnimationSyncController> m_animation;
  Ref<PhotonTransformViewCustom> m_transformView;

  Vec2 m_lastLook{0};  // degrees: sideways, up
  double m_lastAngleChangeTime = 0;
  bool m_isGrenadeActive = false, m_stoppedRunning = false;
};

}  // namespace game
