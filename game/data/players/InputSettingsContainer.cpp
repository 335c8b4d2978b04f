#include "game/data/players/InputSettingsContainer.h"

#include "game/data/settings/SettingsModel.h"

namespace game {

const InertionData* InertionDataCollection::GetData(std::string_view id) const {
  return FindBy(inertionData, id, &InertionData::id);
}

float JoystickContainer::DeadZoneVAngle() const {
  return useSettings ? SettingsModel::Instance().CurrentConfig().JoystickVDeadZone : deadZoneVAngle;
}
float JoystickContainer::DeadZoneHAngle() const {
  return useSettings ? SettingsModel::Instance().CurrentConfig().JoystickHDeadZone : deadZoneHAngle;
}

static const Registered<InputSettingsContainer> input;
static const Registered<JoystickContainer> joystick;

}  // namespace game
