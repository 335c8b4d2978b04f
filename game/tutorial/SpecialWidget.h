#pragma once
#include <optional>

#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// What the game's buttons and toggles have in common: they give under the finger. Kind: the engine's Button or Toggle.
template <class Kind> class SpecialWidget : public Kind {
 public:
  void OnDisable() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;

 private:
  void SetScale(Vec3 scale);  // about its middle
  Routine Press();
  Routine Release();
  Routine Scale(Vec3 from, Vec3 to);

  std::optional<Vec3> m_rest;  // the scale at the first press
  bool m_isGiving = false;     // away from its rest
  RoutineHandle m_animation;
};

}  // namespace game
