#pragma once
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

struct UIBattleControllsContainer;

// Lets a desktop play: keys press the buttons on the screen, and the mouse, which the window holds meanwhile, turns the
// view.
class DesktopInputController {
 public:
  void Update(const UIBattleControllsContainer& controls);  // called in each frame in which the player can act
  void Release(const UIBattleControllsContainer& controls);
  Vec2 MouseMove() const { return m_move; }  // pixels in this frame
  bool IsUsed() const { return m_isUsed; }   // whether keys or the mouse did anything in this frame
  bool Aims() const { return m_aims; }       // as long as the right button is held
  bool HasStoppedAiming() const { return m_hasStoppedAiming; }
  Vec2 MoveAxis() const { return m_way; }  // where the keys push; the stick on the screen follows a little later

 private:
  bool m_isHeld = false, m_isUsed = false, m_aims = false, m_hasStoppedAiming = false;
  float m_wheel = 0;  // notches since the last change of guns
  Vec2 m_mouse{0}, m_move{0}, m_way{0};
};

}  // namespace game
