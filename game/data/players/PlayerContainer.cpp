#include "game/data/players/PlayerContainer.h"

#include "engine/assets/Record.h"

namespace game {

void PlayerContainer::TryRestoreFromSheet(const LoadedSheetData& sheet) {
  if (sheet.SheetName != Sheet::CharacterSettings) return;
  const SheetCell cells[] = {
      {1, 1, &speedRun},
      {3, 1, &timeNoDamage},
      {4, 1, &maxHp},
      {5, 1, &maxArmor},
      {6, 1, &maxForwardAngle},
      {7, 1, &maxSideAngle},
      {8, 1, &moveSidePenalty},
      {9, 1, &moveBackPenalty},
      {2, 4, &camera60fps.cameraSens},
      {3, 4, &camera60fps.speedChange},
      {4, 4, &camera60fps.speedRotate},
      {6, 4, &camera30fps.cameraSens},
      {7, 4, &camera30fps.speedChange},
      {8, 4, &camera30fps.speedRotate},
  };
  RestoreFromSheet(sheet, name, cells);
}

static const Registered<PlayerContainer> registered;

}  // namespace game
