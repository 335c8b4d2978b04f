#pragma once

namespace engine {
struct Button;
}

namespace game {

// Sets whether a button can be pressed. If it can't, it is greyed out, provided its template has a GreyOut.
void SetInteractable(engine::Button&, bool interactable);

}  // namespace game
