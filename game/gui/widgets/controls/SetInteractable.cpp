#include "game/gui/widgets/controls/SetInteractable.h"

#include "engine/ui/Graphic.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

void SetInteractable(engine::Button& button, bool interactable) {
  button.interactable = interactable;
  for (const Ref<GreyOut>& effect : button.Object().FindAllInChildren<GreyOut>(Which::All))
    effect->Enable(!interactable);
}

}  // namespace game
