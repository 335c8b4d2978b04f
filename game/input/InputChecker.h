#pragma once
#include <functional>

#include "game/foundation/Game.h"

namespace game {

// Notes since when the player touches the controls, when that last was so, and in which direction they are pushed.
// Update it once a frame.
class InputChecker {
 public:
  struct Providers {
    std::function<bool()> hasInput;
    std::function<float()> horizontalAxis, verticalAxis;
  };
  explicit InputChecker(Providers providers) : m_providers(std::move(providers)) {}

  void Update();
  bool HasInput() const { return m_hasInput; }
  float H() const { return m_h; }                             // to the right; 0 while the player touches nothing
  float V() const { return m_v; }                             // ahead; 0 while the player touches nothing
  double LastInputTime() const { return m_lastInputTime; }    // game time
  double StartInputTime() const { return m_startInputTime; }  // start of the present touch, or of the last one

 private:
  Providers m_providers;
  bool m_hasInput = false;
  float m_h = 0, m_v = 0;
  double m_lastInputTime = 0, m_startInputTime = 0;
};

}  // namespace game
