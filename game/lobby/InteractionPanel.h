#pragma once
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// The button that appears near something, and the menu behind it.
class InteractionPanel : public Component {
 public:
  static Ref<InteractionPanel> Instance();
  Event<bool> InteractionButtonStateChanged, InteractionMenuStateChanged;  // visible; open
};

}  // namespace game
