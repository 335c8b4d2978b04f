#pragma once
#include "engine/core/Math.h"

namespace engine {

struct TurnSpring {                     //: an angle that swings back to zero
  Vec3 stiffness{0.8f}, damping{0.6f};  // per axis, 0 to 1
  void Push(Vec3 degrees);
  void PushSoftly(Vec3 degrees, int steps);  // at once; evenly over the next steps
  Vec3 Advance();                            // one physics step; rotation = rest × FromEuler(result)
};
enum class Ease { Linear, In, Out, InOut, OutBack, OutBounce };
float Eased(Ease, float t);  // 0..1 to 0..1

}  // namespace engine
