#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "engine/render/ParticleSystem.h"
#include "game/foundation/Game.h"

namespace engine {
class Camera;
}

namespace game {

// What a gun's template says of its object: the points that matter, and what is seen of a shot.
struct WeaponModel {
  Ref<SceneObject> tracerPoint;      // the muzzle
  Ref<SceneObject> projectilePoint;  // where things leave it that fly by themselves
  Ref<SceneObject> aimPivot;
  Ref<ParticleSystem> particlesFire, particlesShell;
  Ref<SceneObject> smokeFx;       // a template: it curls out of the barrel after a shot
  Ref<ParticleSystem> sparks;     // of the muzzle; developers can switch them off
  std::string specialDecalGroup;  // of marks that only it leaves
  float accelerationTime = 0;     // seconds that the trigger is held before the first round leaves

  void SetSparksEnable(bool on) const;
  // Where a thing in one's own hands is drawn: they have a field of view of their own, in degrees.
  static Vec3 AsDrawn(Vec3 inHands, const Camera& camera, float weaponFov);
  Vec3 FovFixedTracerPoint(const Camera& camera, float weaponFov) const;

  static void Fields(auto&& field) {
    using T = WeaponModel;
    field(Names<&T::tracerPoint, &T::particlesFire, &T::accelerationTime>);
    field(Names<&T::projectilePoint, &T::aimPivot, &T::particlesShell, &T::smokeFx, &T::sparks, &T::specialDecalGroup>,
          Optional);
  }
};

}  // namespace game
