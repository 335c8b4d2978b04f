#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/data/SerializableContainer.h"

namespace game {

struct MobileSettingsData {
  float cameraSensX = 240, cameraSensY = 90;
  bool onlyOnFingerDown = false;
  float gyroSensX = 0, gyroSensY = 0.2f, joystickDeathZone = 0.15f, dragingThreshold = 0.07f;
};
struct DesktopSettingsData {
  float cameraSensX = 130, cameraSensY = 110, dragingThreshold = 0.07f;
};
// How fast the player's input follows the stick, by the input's present length: stopInertion at 0, speedInsideZone up
// to zoneValue, and speedOutsideZone beyond that. The speeds are per second.
struct InertionData {
  std::string id;
  float speedInsideZone = 13, speedOutsideZone = 0.1f, zoneValue = 1, stopInertion = 10;
};
struct InertionDataCollection {
  std::vector<InertionData> inertionData;
  const InertionData* GetData(std::string_view id) const;
};

struct InputSettingsContainer : Asset {
  MobileSettingsData mobileSettings;
  DesktopSettingsData desktopSettings;
  InertionDataCollection inertionData;

  static void Fields(auto&& field) {
    using T = InputSettingsContainer;
    field(Names<&T::mobileSettings, &T::desktopSettings, &T::inertionData>);
  }
};

struct JoystickContainer : SerializableContainer {
  enum class JoysticModes { Default, VectorOffset, Direction };
  float touchOffset = 1;
  JoysticModes mode = JoysticModes::VectorOffset;
  float minDelta = 5.5f;
  int countPoints = 6;
  float timeForChange = 1, transitionSpeed = 5;
  bool instantTransition = false, useSettings = true;
  float deadZoneVAngle = 0, deadZoneHAngle = 10;
  float DeadZoneVAngle() const;  // degrees; from the developer's settings if useSettings
  float DeadZoneHAngle() const;

  static void Fields(auto&& field) {
    using T = JoystickContainer;
    field(Names<&T::touchOffset, &T::mode, &T::minDelta, &T::countPoints, &T::timeForChange, &T::transitionSpeed,
                &T::instantTransition, &T::useSettings, &T::deadZoneVAngle, &T::deadZoneHAngle>);
  }
};

}  // namespace game
