#pragma once
#include <deque>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// Calls whoever asks: at once if it is ready, otherwise as soon as it is.
class WhenReady {
 public:
  void Ask(Delegate<> then);  // also while the others are being called
  void SetReady();            // calls everybody once, in the order of asking
  void Reset();               // not ready; who waits goes on waiting
  bool IsReady() const { return m_isReady; }

 private:
  std::deque<Delegate<>> m_waiting;
  bool m_isReady = false;
};

}  // namespace game
