#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace game {

// An area before a picture of a weapon: dragging sideways turns the weapon.
class ShopWeaponRotator : public Component, public PointerDrag {
 public:
  float CalculateRotation();  // degrees since the last call; ask each frame

  void OnDrag(PointerEvent& pointer) override { m_dragged += pointer.delta.x; }
  void OnDisable() override { m_dragged = 0; }
  static void Fields(auto&& field) { field(Names<&ShopWeaponRotator::m_sensitivity>); }

 private:
  float m_sensitivity = 1;  // full turns for a finger that crosses the screen
  float m_dragged = 0;      // pixels
};

}  // namespace game
