#pragma once
#include <functional>

#include "game/foundation/Game.h"

namespace game {

// Since when somebody has been touching, and when that was last. Asked once a frame.
class InputChecker {
 public:
  explicit InputChecker(std::function<bool()> hasInput) : m_hasInputProvider(std::move(hasInput)) {}

  void Update();
  bool HasInput() const { return m_hasInput; }
  double LastInputTime() const { return m_lastInputTime; }    // game time
  double StartInputTime() const { return m_startInputTime; }  // of the touch that lasts, or of the last one

 private:
  std::function<bool()> m_hasInputProvider;
  bool m_hasInput = false;
  double m_lastInputTime = 0, m_startInputTime = 0;
};

}  // namespace game
