#pragma once
#include "engine/core/Event.h"
#include "game/meta/GameModeType.h"

namespace game {

struct IBattleModeController {
  virtual ~IBattleModeController() = default;
  virtual GameModeType CurrentMode() const = 0;
  virtual bool IsStartBattle() const = 0;
  virtual bool IsEndBattle() const = 0;
  virtual float TimeToEnd() const = 0;  // whole seconds
  virtual float MatchTime() const = 0;
  virtual float BlueRespawnTime() const = 0;
  virtual void OnComponentInitialized(Delegate<>) = 0;  // at once, or when it is
  Event<int> SecondsToStartChanged;
};

}  // namespace game
