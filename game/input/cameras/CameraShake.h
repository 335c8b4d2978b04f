#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Shakes the camera on the same object for a moment, also while the objects above it move.
class CameraShake final : public Component {
 public:
  void Shake();
  void Stop();
  static void ShakeAt(Vec3 explosion);  // shakes all cameras in use near the explosion

  static void Fields(auto&& field) {
    using T = CameraShake;
    field(Names<&T::ShakePowerMultiply, &T::ShakeHighTime, &T::duration, &T::period, &T::shakePower, &T::Shake,
                &T::Stop>);
  }

 private:
  Routine Swing();
  void Rest();
  Vec2 Power(float timeLeft) const;

  float ShakePowerMultiply = 1.25f;
  float ShakeHighTime = 0.25f;  // share of `duration`, at its end, while the shake fades
  float duration = 0.5f;        // seconds
  float period = 3;             // sixtieths of a second from one side to the other
  Vec2 shakePower{10};          // sideways and up, in the parent's units
  Vec3 m_originalCamPos{0};
  Ref<SceneObject> m_camShakeParent;  // moves the camera, which is below it; null: no shake
};

}  // namespace game
