// Components and assets that documents name already and nobody has written yet, by the folder where they will stand. A name
// goes once its class is there.
#include "engine/assets/Record.h"

static const bool areExpected = [] {
  using engine::ExpectTypes;
  // weapons
  ExpectTypes(R"(
WeaponCameraController WeaponView
)");
  // lobby
  ExpectTypes(R"(
ChangeNameDialog InventoryBackgroundScreen ProfileScreen
)");
  // arsenal
  ExpectTypes(R"(
ArsenalLeveLineView ChangeMainWeaponDialog GridsCellController LevelView PaintView PainterItem PlayerProgressView
ScrollSwipeControl SkinItem StatsInfoView TierView TreeColumn UILine UISpline UpgradeButton UpgradeElement
UpgradeTreeBuilder WeaponArsenalScreen WeaponBlock WeaponGridBuilder WeaponRotation WeaponScreen WeaponSelectionScreen
WeaponUpgradeInfoLine WeaponUpgradeScreen
)");
  // screens
  ExpectTypes(R"(
LookView RewardBooster
)");
  // tutorial
  ExpectTypes(R"(
HelpTooltip
)");
  return true;
}();
