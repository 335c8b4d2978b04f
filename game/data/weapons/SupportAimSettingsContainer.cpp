#include "game/data/weapons/SupportAimSettingsContainer.h"

#include <algorithm>

#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"

namespace game {

bool SupportAimSettingsContainer::SupportAimSharedSettingsContainer::Enabled() const {
  static const LazyInjection<IClientSettings> settings;
  return settings->Controls().AutoAim;
}

float SupportAimSettingsContainer::GetDistanceMultipler(float distance) const {
  const SupportAimSharedSettingsContainer& shared = Container();
  if (!shared.useSpeedByDistanceDependency || shared.distanceThreshold <= 0) return 1;
  const float share = std::clamp(distance / shared.distanceThreshold, 0.0f, 1.0f);
  return Lerp(shared.distanceDependencyFactor, 1, distanceDependencyCurve.At(share));
}

void SupportAimSettingsContainer::TryRestoreFromSheet(const LoadedSheetData& sheet) {
  if (sheet.SheetName != Sheet::AutoAimAndAutoShoot) return;
  SupportAimSharedSettingsContainer& shared = supportAimSharedSettingsContainer;
  const SheetCell cells[] = {{2, 12, &shared.percentFromMaxSens}, {3, 12, &shared.distanceMultipler}};
  RestoreFromSheet(sheet, name, cells);
}

static const Registered<SupportAimSettingsContainer> registered;

}  // namespace game
