#pragma once
#include <deque>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// "At once when it is ready, otherwise when it gets ready."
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
