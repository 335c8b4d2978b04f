#pragma once
#include "engine/assets/Asset.h"
#include "engine/assets/Curve.h"
#include "game/gui/widgets/Icons.h"

namespace game {

// How a dome comes, goes and answers shots. Curves over seconds; a curve's last key ends what it tells.
struct ShieldDomeAbilityEffectContainer : Asset {
  ColorsMap _colorsMap;
  Curve _appearPushCurve, _AddedIntensityCurve;
  Curve _disappearPushCurve, _disappearClipCurve, _disappearHitRadiusCurve, _disappearHitPushCurve;
  Curve _damageHitPushCurve, _damageHitColorCurve;

  static void Fields(auto&& field) {
    using T = ShieldDomeAbilityEffectContainer;
    field(Names<&T::_colorsMap, &T::_appearPushCurve, &T::_AddedIntensityCurve, &T::_disappearPushCurve,
                &T::_disappearClipCurve, &T::_disappearHitRadiusCurve, &T::_disappearHitPushCurve,
                &T::_damageHitPushCurve, &T::_damageHitColorCurve>);
  }
};

}  // namespace game
