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

// What a gun's template says about its object: the points that matter, and what is seen of a shot.
struct WeaponModel {
  Ref<SceneObject> tracerPoint;      // at the muzzle
  Ref<SceneObject> projectilePoint;  // where projectiles leave the gun
  Ref<SceneObject> aimPivot;
  Ref<ParticleSystem> particlesFire, particlesShell;
  Ref<SceneObject> smokeFx;       // a template: smoke that curls out of the barrel after a shot
  Ref<ParticleSystem> sparks;     // at the muzzle; developers can switch them off
  std::string specialDecalGroup;  // names marks that only this gun leaves
  float accelerationTime = 0;     // seconds that the trigger must be held before the first shot

  void SetSparksEnable(bool on) const;
  // Where the player sees the point `inHands`: hands are drawn with a field of view of their own, `weaponFov` degrees.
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
