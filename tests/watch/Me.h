#pragma once
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/session/ConnectionSceneCanvas.h"

namespace game {

// For tests: this client's player while he lives and one looks out of his eyes; none: one sees something else.
inline Ref<IGamePlayerController> LivingMe() {
  const auto me = FindController<IGamePlayerController>();
  const auto mode = FindController<IBattleModeController>();
  const bool isSeen = me && me->IsInitialized() && !me->IsDead() && mode && !mode->IsEndBattle() && me->CameraInfo() &&
                      !ConnectionSceneCanvas::Current();
  return isSeen ? me : nullptr;
}

}  // namespace game
