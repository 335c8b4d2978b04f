#include "game/input/CustomEventSystem.h"

#include "engine/assets/Record.h"
#include "engine/input/Input.h"
#include "game/foundation/ControllersManager.h"

namespace game {

void CustomEventSystem::OnCreate() { ControllersManager::Instance().AddController(this); }

void CustomEventSystem::OnStep() {
  const auto touches = Input::Current().Touches();
  if (touches.empty()) {
    if (std::exchange(m_startDrag, false)) OnEndDrag.Raise(m_currentData);
    return;
  }
  const Vec2 position = touches.front().position;
  m_currentData = {position, m_startDrag ? position - m_currentData.position : Vec2(0)};
  m_startDrag = true;
  OnDrag.Raise(m_currentData);
}

static const Registered<CustomEventSystem> registered;

}  // namespace game
