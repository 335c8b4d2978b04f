#pragma once
#include <functional>
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Turns a character's head and body towards what it looks at. Speeds are shares a second.
class IKAimController : public Component {
 public:
  using Done = std::function<void()>;
  bool Locked = false;         // the target stays
  Vec2 LookDirection() const;  // degrees: sideways, up

  void SetTarget(Vec3 point);
  void SetTargetSmooth(Vec3 point, float speed, Done = {});  // kept within the cone it can reach
  void SetWeight(float);
  void SetWeightSmooth(float weight, bool centerBody, float speed, Done = {});
  void RotateSmooth(float horizontal, float vertical, float speed, Done = {});
  void RotateBodySmooth(float horizontal, float vertical, float speed, Done = {});
  void CenterBodySmooth(float speed, Done = {});
  void StartLookingForward(float speed);
  void LookForwardSmooth(float speed, Done = {});
  void LookForwardSmoothWithDelay(float delay, float speed, Done = {});
};

}  // namespace game
