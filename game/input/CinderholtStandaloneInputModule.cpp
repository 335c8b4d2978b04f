#include <algorithm>
#include <string>

#include "engine/input/Input.h"
#include "engine/ui/Graphic.h"
#include "game/data/ProjectLayers.h"
#include "game/input/ExtendedEvents.h"

namespace game {
namespace {

constexpr MouseButton Buttons[] = {MouseButton::Left, MouseButton::Right, MouseButton::Middle};

int PointerOf(MouseButton button) { return -1 - int(button); }

// The finger that acts as the mouse, or the mouse itself.
int FirstPointer() {
  const auto touches = Input::Current().Touches();
  return touches.empty() ? PointerOf(MouseButton::Left) : touches.front().finger;
}

bool IsPressing(int pointer) {
  const Input& input = Input::Current();
  if (pointer < 0) return input.WentDown(Buttons[-1 - pointer]);
  const Touch* touch = input.FindTouch(pointer);
  return touch && touch->phase == TouchPhase::Began;
}

}  // namespace

// The game's pointer module. Objects on the interactable layer take touches through everything that stands before them,
// except the interface.
class CinderholtStandaloneInputModule final : public PointerModule, public IExtendedInputModule {
 public:
  void Process() override {
    const Input& input = Input::Current();
    const bool wentDown = input.WentDown(MouseButton::Left), wentUp = input.WentUp(MouseButton::Left);
    if (wentUp && !wentDown) ClickOutside(Pointer(FirstPointer()));
    PointerModule::Process();
    if (wentUp || wentDown) FollowTouch();
  }

  UiHit Choose(int id, const std::vector<UiHit>& hits) const override {
    UiHit chosen = PointerModule::Choose(id, hits);
    if (!chosen.object) return chosen;
    if (chosen.object->layer != ProjectLayers::UI_LAYER) {
      const auto active = std::ranges::find_if(
          hits, [](const UiHit& hit) { return hit.object->layer == ProjectLayers::INTERACTABLE_LAYER; });
      if (active != hits.end()) chosen = *active;
    }
    const bool isRefused = IsPressing(id) && !Accepts(*chosen.object) && !chosen.object->Find<Graphic>();
    return isRefused ? UiHit{} : chosen;
  }

  void SetClickedObject(Ref<SceneObject> object) override { m_lastClickedObject = object; }
  void SetClickableObject(std::string name) override { m_acceptableName = std::move(name); }

  Ref<SceneObject> GetPointerCurrentRaycastObject() const override {
    const Input& input = Input::Current();
    const std::vector<UiHit> hits =
        HitsAt(input.Touches().empty() ? input.MousePosition() : input.Touches().front().position);
    return hits.empty() ? nullptr : Choose(PointerOf(MouseButton::Left), hits).object;
  }

 private:
  bool Accepts(const SceneObject& object) const { return object.name.find(m_acceptableName) != std::string::npos; }

  void ClickOutside(PointerEvent& pointer) {
    const Ref<SceneObject> object = pointer.hit.object;
    if (pointer.dragging || !object || object == m_lastClickedObject) return;
    if (object->Find<Graphic>() || !Accepts(*object)) return;
    Tell(std::exchange(m_lastClickedObject, object), &IClickOutsideHandler::OnClickOutside, pointer);
  }

  void FollowTouch() {
    const auto held = std::ranges::find_if(Buttons, [](MouseButton button) { return Input::Current().Held(button); });
    if (held == std::end(Buttons)) {
      Tell(std::exchange(m_touchObject, nullptr), &ITouchEndHandler::OnTouchEnd);
    } else if (!m_touchObject) {
      m_touchObject = NearestWith<ITouchEndHandler>(Pointer(PointerOf(*held)).hit.object);
    }
  }

  Ref<SceneObject> m_touchObject, m_lastClickedObject;
  std::string m_acceptableName;
};

static const Registered<CinderholtStandaloneInputModule> registered;

}  // namespace game
