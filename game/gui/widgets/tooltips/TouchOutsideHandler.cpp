#include "game/gui/widgets/tooltips/TouchOutsideHandler.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"

namespace game {

void TouchOutsideHandler::RemoveHost(const SceneObject& host) {
  std::erase_if(m_hosts, [&](const Ref<SceneObject>& each) { return each.Get() == &host; });
}

bool TouchOutsideHandler::IsInside(Ref<SceneObject> object) const {
  for (; object; object = object->Parent()) {
    if (std::ranges::find(m_hosts, object) != m_hosts.end()) return true;
  }
  return false;
}

void TouchOutsideHandler::OnFrame() {
  constexpr float ClickMaxOffset = 10;  // pixels
  const auto touches = Input::Current().Touches();
  if (touches.empty()) return;
  const auto [finger, phase, position, delta] = touches.front();
  if (phase != TouchPhase::Began && phase != TouchPhase::Ended) return;
  const std::vector<UiHit> hits = PointerModule::Current().HitsAt(position);
  const Ref<SceneObject> object = hits.empty() ? nullptr : hits.front().object;
  if (IsInside(object)) return;

  if (phase == TouchPhase::Began) {
    m_positionDown = position;
    return OnPointerDown.Raise(object);
  }
  OnPointerUp.Raise(object);
  if (glm::distance(position, m_positionDown) <= ClickMaxOffset) OnPointerOutsideClick.Raise(object);
}

}  // namespace game
