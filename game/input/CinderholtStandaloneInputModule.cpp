#include "game/input/CinderholtStandaloneInputModule.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/ui/Graphic.h"
#include "game/data/ProjectLayers.h"

namespace game {
namespace {

constexpr MouseButton Buttons[] = {MouseButton::Left, MouseButton::Right, MouseButton::Middle};

int PointerOf(MouseButton button) { return -1 - int(button); }

// The finger that acts as the mouse, or the mouse itself.
int FirstPointer() {
  const auto touches = Input::Current().Touches();
  return touches.empty() ? PointerOf(MouseButton::Left) : touches.front().finger;
}

template <class Handler, class Call> void Tell(Ref<SceneObject> object, Call call) {
  if (!object) return;
  for (const Ref<Handler>& handler : object->FindAll<Handler>()) {
    if (handler) call(*handler);
  }
}

}  // namespace

UiHit CinderholtStandaloneInputModule::Choose(int id, const std::vector<UiHit>& hits) const {
  const UiHit chosen = PointerModule::Choose(id, hits);
  if (!chosen.object || chosen.object->layer == ProjectLayers::UI_LAYER) return chosen;
  const auto active = std::ranges::find_if(
      hits, [](const UiHit& hit) { return hit.object->layer == ProjectLayers::INTERACTABLE_LAYER; });
  return active == hits.end() ? chosen : *active;
}

void CinderholtStandaloneInputModule::Process() {
  const Input& input = Input::Current();
  const bool wentDown = input.WentDown(MouseButton::Left), wentUp = input.WentUp(MouseButton::Left);
  if (wentUp && !wentDown) ClickOutside(Pointer(FirstPointer()));
  PointerModule::Process();
  if (wentUp || wentDown) FollowTouch();
}

void CinderholtStandaloneInputModule::ClickOutside(PointerEvent& pointer) {
  const Ref<SceneObject> object = pointer.hit.object;
  if (pointer.dragging || !object || object == m_lastClickedObject) return;
  if (object->Find<Graphic>()) return;
  Tell<IClickOutsideHandler>(std::exchange(m_lastClickedObject, object),
                             [&](IClickOutsideHandler& handler) { handler.OnClickOutside(pointer); });
}

void CinderholtStandaloneInputModule::FollowTouch() {
  const auto held = std::ranges::find_if(Buttons, [](MouseButton button) { return Input::Current().Held(button); });
  if (held == std::end(Buttons)) {
    Tell<ITouchEndHandler>(std::exchange(m_touchObject, nullptr),
                           [](ITouchEndHandler& handler) { handler.OnTouchEnd(); });
  } else if (!m_touchObject) {
    m_touchObject = NearestWith<ITouchEndHandler>(Pointer(PointerOf(*held)).hit.object);
  }
}

static const Registered<CinderholtStandaloneInputModule> registered;

}  // namespace game
