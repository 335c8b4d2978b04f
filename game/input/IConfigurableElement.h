#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

// A control that players place where they like.
struct IConfigurableElement {
  virtual ~IConfigurableElement() = default;
  virtual Vec2 AnchoredPosition() const = 0;        // where it is now: a stick may have jumped to a finger
  virtual Vec2 DefaulfAncoredPosition() const = 0;  // where the player's layout has it
};

}  // namespace game
