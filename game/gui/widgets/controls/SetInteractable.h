#pragma once

namespace engine {
struct Button;
}

namespace game {

// Also greys out a button that can't be pressed, if its template has a GreyOut.
void SetInteractable(engine::Button&, bool interactable);

}  // namespace game
