#include "game/input/InputChecker.h"

#include <utility>

#include "engine/core/Engine.h"

namespace game {

void InputChecker::Update() {
  const bool hadInput = std::exchange(m_hasInput, m_providers.hasInput());
  m_h = m_hasInput ? m_providers.horizontalAxis() : 0;
  m_v = m_hasInput ? m_providers.verticalAxis() : 0;
  if (!m_hasInput) return;
  m_lastInputTime = Clock::Now();
  if (!hadInput) m_startInputTime = m_lastInputTime;
}

}  // namespace game
