#include "game/input/InputChecker.h"

#include <utility>

#include "engine/core/Engine.h"

namespace game {

void InputChecker::Update() {
  const bool hadInput = std::exchange(m_hasInput, m_hasInputProvider());
  if (!m_hasInput) return;
  m_lastInputTime = Clock::Now();
  if (!hadInput) m_startInputTime = m_lastInputTime;
}

}  // namespace game
