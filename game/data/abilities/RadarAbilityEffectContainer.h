#pragma once
#include "engine/assets/Asset.h"
#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// The sphere that grows around a radar.
struct RadarAbilityEffectContainer : Asset {
  float startRadius = 1, endRadius = 1, startSize = 1, endSize = 1, gridSharpness = 16;
  Curve radiusCurve, sizeCurve, color1Curve, color2Curve;
  Color startColor1{1, 0, 0, 1}, endColor1{1, 0, 0, 1}, startColor2{0, 0, 1, 1}, endColor2{0, 0, 1, 1};
  float time = 2, lifetimeAndDuration = 1.3f;  // seconds
  float startParticleSize = 1;
  Color friendSphereColor{0, 0, 0, 0}, enemySphereColor{0, 0, 0, 0}, friendColor{0, 0, 0, 0}, enemyColor{0, 0, 0, 0};

  static void Fields(auto&& field) {
    using T = RadarAbilityEffectContainer;
    field(Names<&T::startRadius, &T::endRadius, &T::radiusCurve, &T::startSize, &T::endSize, &T::sizeCurve,
                &T::gridSharpness, &T::startColor1, &T::endColor1, &T::color1Curve, &T::startColor2, &T::endColor2,
                &T::color2Curve, &T::time, &T::lifetimeAndDuration, &T::startParticleSize, &T::friendSphereColor,
                &T::enemySphereColor, &T::friendColor, &T::enemyColor>);
  }
};

}  // namespace game
