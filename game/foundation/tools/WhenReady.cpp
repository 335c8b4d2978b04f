/*
 * Keeps callbacks until something is ready and then calls them in the order of asking.
 */
#include "game/foundation/tools/WhenReady.h"

#include "engine/core/Guard.h"

namespace game {

void WhenReady::Ask(Delegate<> then) {
  // While SetReady is still working through the queue, a newcomer lines up behind those who asked
  // before.
  if (m_isReady && m_waiting.empty()) return then();
  m_waiting.push_back(std::move(then));
}

void WhenReady::SetReady() {
  m_isReady = true;
  // A callback may call Reset, and then the rest stay in the queue.
  while (m_isReady && !m_waiting.empty()) {
    const Delegate<> next = std::move(m_waiting.front());
    // Taken out before the call, so that a nested SetReady can't call it twice.
    m_waiting.pop_front();
    Guarded("WhenReady.SetReady", next);  // if one throws, the others are still called
  }
}

void WhenReady::Reset() { m_isReady = false; }

}  // namespace game
