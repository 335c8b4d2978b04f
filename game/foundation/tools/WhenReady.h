#pragma once
#include <deque>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// Calls whoever asks: at once after SetReady, otherwise as soon as SetReady is called.
class WhenReady {
 public:
  void Ask(Delegate<> then);  // may be called while SetReady runs
  void SetReady();            // calls everybody once, in the order of asking
  void Reset();               // back to not ready; whoever waits goes on waiting
  bool IsReady() const { return m_isReady; }

 private:
  std::deque<Delegate<>> m_waiting;
  bool m_isReady = false;
};

}  // namespace game
