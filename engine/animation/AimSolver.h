#pragma once
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// Bends a spine until its pointer looks at a place
class AimSolver : public Component {
 public:
  struct Bone {
    Ref<SceneObject> bone;
    float share = 1;
  };  // share of the angle that is left; the last one: 1
  Ref<SceneObject> pointer;
  std::vector<Bone> bones;    // from the hip upwards
  Vec3 restTarget{0, 0, 10};  // in own space, until SetTarget is called
  float weight = 1;
  Vec3 Target() const;
  void SetTarget(Vec3 world);
};

}  // namespace engine
