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

  // How long an empty zone takes to undo a started capture: of a neutral point, or of one that the other team holds.
  float CaptureTimeKoefMul() const { return captureTime * captureTimeKoef; }
  float RecaptureTimeKoefMul() const { return recaptureTime * recaptureTimelKoef; }

  static void Fields(auto&& field) {
    using T = ControlPointContainer;
    field(Names<&T::captureTime, &T::captureTimeKoef, &T::recaptureTime, &T::recaptureTimelKoef, &T::pointRecieveRate,
                &T::pointProfit, &T::zoneFirendControlColor, &T::zoneEnemyControlColor, &T::zoneNeutralColor>);
  }
};

// The wagon that a team pushes. Metres and seconds.
struct WagonContainer : Asset {
  float inZoneRadius = 2;   // blue players within it push the wagon
  float outZoneRadius = 4;  // red players within it stop the wagon, blue ones keep it from rolling back
  float acceleration = 5, braking = 5, forwardWagonSpeed = 5, backWagonSpeed = 5;
  // The speed that one pusher adds, that two add together, and so on. The last one is also for more pushers.
  std::vector<float> addSpeed{0, 0, 0, 0};
  float regressDelay = 5;  // seconds after the last blue player has left until the wagon rolls back
  float forwardCaptureSpeed = 2, backCaptureSpeed = 2;
  float errorDistance = 1;  // a client's wagon corrects itself if it is farther than this from the master's
  float errorSpeed = 1;     // speed with which a client's wagon corrects itself

  static void Fields(auto&& field) {
    using T = WagonContainer;
    field(Names<&T::inZoneRadius, &T::outZoneRadius, &T::acceleration, &T::braking, &T::forwardWagonSpeed,
                &T::backWagonSpeed, &T::addSpeed, &T::regressDelay, &T::forwardCaptureSpeed, &T::backCaptureSpeed,
                &T::errorDistance, &T::errorSpeed>);
  }
};

}  // namespace game
