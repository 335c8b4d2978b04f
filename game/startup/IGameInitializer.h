#pragma once
#include <string>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// The start of the game, from the configuration to the last content package.
struct IGameInitializer {
  virtual ~IGameInitializer() = default;
  virtual void StartInit() = 0;  // begins anew if a start is under way
  virtual void StopQueue() = 0;  // gives up the start, without OnInitEnd

  Event<> OnInitStart;
  Event<bool, const std::string&> OnInitEnd;  // whether it failed, and why

  virtual float LoadingProgress() const = 0;  // 0..1, for the loading screen
  virtual std::string LoadingText() const = 0;
};

}  // namespace game
