#pragma once
#include "game/foundation/BaseGameObject.h"

namespace game {

class PhotonTransformViewCustom;
class PlayerMoveController;
class AnimationSyncController;
struct IGamePlayerController;

// How others are seen to walk and to look around, by what their owners tell. Their mover adds it.
class ThirdPersonGait final : public BaseGameObject {
 public:
  void Show();  // each frame
  void OnCreate() override;

 private:
  void Look();

  Ref<IGamePlayerController> m_player;
  Ref<PlayerMoveController> m_mover;
  Ref<AnimationSyncController> m_animation;
  Ref<PhotonTransformViewCustom> m_transformView;

  Vec2 m_lastLook{0};  // sideways, up
  double m_lastAngleChangeTime = 0;
  bool m_isGrenadeActive = false, m_stoppedRunning = false;
};

}  // namespace game
