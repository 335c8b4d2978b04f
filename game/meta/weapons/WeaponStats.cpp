#include "game/meta/weapons/WeaponStats.h"

#include <cmath>
#include <cstdint>
#include <functional>
#include <numbers>

#include "engine/core/Math.h"

namespace game {
namespace {

template <class Operation> BaseStats Combine(const BaseStats& a, const BaseStats& b, Operation apply) {
  const WeaponBaseValues &x = a.values, &y = b.values;
  const auto whole = [&](double first, double second) { return ToInt(apply(first, second)); };
  return {{
      .Damage = whole(x.Damage, y.Damage),
      .BulletsPerShot = whole(x.BulletsPerShot, y.BulletsPerShot),
      .HitSpeed = apply(x.HitSpeed, y.HitSpeed),
      .EffectiveDistacne = apply(x.EffectiveDistacne, y.EffectiveDistacne),
      .SpreadMaxValue = apply(x.SpreadMaxValue, y.SpreadMaxValue),
      .DefaultSpreadModifer = apply(x.DefaultSpreadModifer, y.DefaultSpreadModifer),
      .ShootSpreadModifer = apply(x.ShootSpreadModifer, y.ShootSpreadModifer),
      .AimSpreadModifer = apply(x.AimSpreadModifer, y.AimSpreadModifer),
      .Clip = whole(x.Clip, y.Clip),
  }};
}

}  // namespace

BaseStats operator+(const BaseStats& a, const BaseStats& b) { return Combine(a, b, std::plus()); }
BaseStats operator-(const BaseStats& a, const BaseStats& b) { return Combine(a, b, std::minus()); }

int BaseStats::DPS() const {
  if (!(values.HitSpeed > Epsilon)) return 0;
  const auto damage = static_cast<float>(std::int64_t{values.Damage} * values.BulletsPerShot);
  return ToInt(std::floor(damage / values.HitSpeed));
}

int BaseStats::EffectiveDistance() const { return RoundHalfEven(values.EffectiveDistacne); }

int BaseStats::Accuracy() const {
  const float spread = values.SpreadMaxValue;
  return RoundHalfEven(spread * -std::numbers::pi_v<float> * spread + 100);
}

int BaseStats::Mobility() const {
  return RoundHalfEven((values.DefaultSpreadModifer + values.ShootSpreadModifer + values.AimSpreadModifer) / 3 * 100);
}

}  // namespace game
