#pragma once
#include <functional>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class AimSolver;
}

namespace game {

// Turns a character's head and body towards what it looks at. At `speed` 1 the head turns in about a second.
class IKAimController : public Component {
 public:
  using Done = std::function<void()>;

  bool Locked = false;         // true: calls that turn only the head do nothing
  Vec2 LookDirection() const;  // degrees; x: sideways, 0 to 360; y: up
  float MaxAngle() const { return m_maxAngle; }
  Ref<SceneObject> LookTransform() const { return m_head; }

  // All these keep the target within the cone that the head can reach.
  void SetTarget(Vec3 point);
  void Rotate(float horizontal, float vertical);
  void LookForward();
  float SetTargetSmooth(Vec3 point, float speed, Done done = {});  // returns how many degrees `point` is out of reach
  void RotateSmooth(float horizontal, float vertical, float speed, Done done = {});
  // Turns the head slower and slower, and the body after it. Ignored while an earlier call still moves the target.
  void SetSmoothTarget(Vec3 point, float speed, Done done, float speedCenter);

  // Call this in each frame: the head turns at once, the body only when the head can't reach any further.
  void RotateBodySmooth(float horizontal, float vertical, float speed);
  void CenterBodySmooth(float speed, Done done = {});  // turns the body to where the head looks; ignored while it turns
  // Turns the head at once, and the body after it.
  void RotateSmoothBody(float horizontal, float vertical, float speed, Done done = {});

  void SetWeight(float weight);
  void SetWeightSmooth(float weight, bool centerBody, float speed, Done done = {});

  void StartLookingForward(float speed);  // looks ahead, and locks the target, until StopReturningCamera
  void LookForwardSmooth(float speed, Done done = {});
  // Does nothing if this or one of the two above has been called since the last StopReturningCamera.
  void LookForwardSmoothWithDelay(float delay, float speed, Done done = {});
  void StopReturningCamera();

  void OnCreate() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    using T = IKAimController;
    field(Names<&T::m_root>, Optional);
    field(Names<&T::m_head, &T::m_forwardTarget, &T::m_targetChangingSpeed, &T::m_maxAngle>);
  }

 private:
  AimSolver& Solver() const;
  Vec3 Clamped(Vec3 point) const;
  float AngleToBody() const;  // degrees sideways, 0 to 180
  void TurnBody(float degrees);

  Routine MoveTarget(Vec3 to, float speed, Done done);
  Routine ApproachTarget(Vec3 to, float speed, Done done, float speedCenter);
  Routine FaceTarget(float speed, Done done);
  Routine FollowForward(float speed);
  Routine LookForwardLater(Vec3 forward, float delay, float speed, Done done);
  Routine CenterBody(float speed, Done done);
  Routine ChangeWeight(float weight, bool centerBody, float speed, Done done);

  Ref<SceneObject> m_root, m_head, m_forwardTarget;
  float m_targetChangingSpeed = 1, m_maxAngle = 45;
  float m_radius = 10;  // distance of the target from the head
  RoutineHandle m_targetChanging, m_weightChanging, m_returnCamera, m_bodyCentering, m_rotateSmoothBody;
};

}  // namespace game
