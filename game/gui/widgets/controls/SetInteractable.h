#pragma once

namespace engine {
struct Button;
}

namespace game {

// Grey as long as it can't be pressed, where its template has a GreyOut.
void SetInteractable(engine::Button&, bool interactable);

}  // namespace game
