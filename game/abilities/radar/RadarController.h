#pragma once
#include "game/abilities/thrown/ThrowableObject.h"

namespace game {

struct ActiveAbility;

// Sticks where it first touches the map, and shows opponents around it again and again.
class RadarController final : public ThrowableObject {
 public:
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = RadarController;
    ThrowableObject::Fields(field);
    field(Names<&T::preset, &T::scanInterval, &T::m_rotationSpeed>);
  }

 private:
  void OnThrown() override;
  void OnLocalCollision(Collider& other) override;
  void OnDestroyed() override;
  void Scan(bool showEffect);

  Ref<ActiveAbility> preset;
  float scanInterval = 1, m_rotationSpeed = 5;         // seconds; degrees a second, in flight
  double m_nextScanEvent = 0, m_deactivationTime = 0;  // 0: it doesn't stick yet
};

}  // namespace game
