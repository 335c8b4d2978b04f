#pragma once
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// An angle that swings back to zero: the roll of a camera after an explosion or a hit.
class TurnSpring {
 public:
  Vec3 stiffness{0.8f}, damping{0.6f};  // per axis, 0 to 1; damping: share of the speed that is kept

  void Push(Vec3 degrees);
  void PushSoftly(Vec3 degrees, int steps);  // spread evenly over the next steps
  Vec3 Advance();                            // call it at even intervals; rotation = rest × FromEuler(result)

 private:
  struct SoftPush {
    Vec3 perStep;
    int steps;
  };

  Vec3 m_angle{0}, m_speed{0};
  std::vector<SoftPush> m_softPushes;
};

enum class Ease { Linear, In, Out, InOut, OutBack, OutBounce };
float Eased(Ease, float t);  // from 0 at 0 to 1 at 1; OutBack passes 1 on its way

}  // namespace engine
