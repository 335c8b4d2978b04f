#pragma once
#include <vector>

#include "game/data/SerializableContainer.h"

namespace game {

// Points that a team captures. Times are seconds.
struct ControlPointContainer : Asset {
  float captureTime = 3, captureTimeKoef = 1;       // for a neutral point
  float recaptureTime = 3, recaptureTimelKoef = 1;  // for a point that the other team holds
  float pointRecieveRate = 1;                       // seconds between two awards
  int pointProfit = 5;                              // score of an award
  Color zoneFirendControlColor, zoneEnemyControlColor, zoneNeutralColor;

  float CaptureTimeKoefMul() const { return captureTime * captureTimeKoef; }
  float RecaptureTimeKoefMul() const { return recaptureTime * recaptureTimelKoef; }

  static void Fields(auto&& field) {
    using T = ControlPointContainer;
    field(Names<&T::captureTime, &T::captureTimeKoef, &T::recaptureTime, &T::recaptureTimelKoef, &T::pointRecieveRate,
                &T::pointProfit, &T::zoneFirendControlColor, &T::zoneEnemyControlColor, &T::zoneNeutralColor>);
  }
};

// The wagon that a team pushes. Metres, metres a second.
struct WagonContainer : Asset {
  float inZoneRadius = 2, outZoneRadius = 4;  // where one pushes the wagon; where one keeps it from rolling back
  float acceleration = 5, braking = 5, forwardWagonSpeed = 5, backWagonSpeed = 5;
  std::vector<float> addSpeed{0, 0, 0, 0};  // what one pusher adds, what two do, ...; the last for more
  float regressDelay = 5;                   // seconds until it rolls back
  float forwardCaptureSpeed = 2, backCaptureSpeed = 2;
  float errorDistance = 1, errorSpeed = 1;  // from the master's wagon; how fast this one catches up

  static void Fields(auto&& field) {
    using T = WagonContainer;
    field(Names<&T::inZoneRadius, &T::outZoneRadius, &T::acceleration, &T::braking, &T::forwardWagonSpeed,
                &T::backWagonSpeed, &T::addSpeed, &T::regressDelay, &T::forwardCaptureSpeed, &T::backCaptureSpeed,
                &T::errorDistance, &T::errorSpeed>);
  }
};

}  // namespace game
