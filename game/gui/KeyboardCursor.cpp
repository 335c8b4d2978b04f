#include <algorithm>
#include <cmath>

#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"
#include "game/gui/IBattleScreen.h"
#include "game/gui/IGuiManager.h"
#include "game/gui/widgets/controls/SliderWrapper.h"

namespace game {
namespace {

using Widgets = std::vector<Ref<Widget>>;

// Widgets are sorted by this: row by row, as one reads.
std::pair<int, float> PlaceOf(const Ref<Widget>& widget) {
  constexpr float RowsOnScreen = 20;
  const Vec2 middle = MiddleOf(widget->Object());
  return {-static_cast<int>(std::lround(middle.y * RowsOnScreen / Device::Current().screenHeight)), middle.x};
}

Widgets FindUsable() {
  Widgets found = Scenes::FindAll<Widget>();
  std::erase_if(found, [](const Ref<Widget>& widget) {
    const SceneObject& object = widget->Object();
    return !widget->IsInteractable() || dynamic_cast<ScrollView*>(widget.Get()) ||
           !(engine::CanTap(object) || engine::CanScrollTo(object));
  });
  std::ranges::sort(found, {}, PlaceOf);
  return found;
}

// For players who use keys alone: Tab marks the next widget, Shift+Tab the previous one. Enter presses the marked
// widget, and the arrow keys move a marked slider. Nothing is marked while the cursor is locked, as in a fight: there
// Tab shows the score.
class KeyboardCursor final : public Component {
 public:
  void OnFrame() override {
    const Input& input = Input::Current();
    const auto field = m_marked ? m_marked->Object().FindInParents<InputField>() : nullptr;
    const bool wasTyping = std::exchange(m_isTyping, field && field->IsFocused());  // true: Enter only ends the typing
    if (input.cursorLocked) return Unmark();
    if (input.WentDown(KeyCode::Tab)) Mark(input.Held(KeyCode::LeftShift) ? -1 : 1);
    if (m_shown) m_shown->SetActive(!IsHeldLong());
    if (!m_marked || wasTyping) return;
    if (input.WentDown(KeyCode::Enter) && engine::CanTap(m_marked->Object())) engine::Tap(m_marked->Object());
    if (input.WentDown(KeyCode::Right)) Slide(1);
    if (input.WentDown(KeyCode::Left)) Slide(-1);
  }
  static void Fields(auto&& field) { field(Names<&KeyboardCursor::m_mark>); }

 private:
  // Whether Tab is held during a battle, as dead players do to see the score table. The mark is hidden meanwhile: it
  // would shine through the table.
  bool IsHeldLong() const {
    constexpr double Seconds = 0.15;
    return Input::Current().Held(KeyCode::Tab) && Clock::RealNow() - m_markedAt > Seconds &&
           Gui().TryGet<IBattleScreen>();
  }

  void Unmark() {
    if (m_shown) m_shown->Destroy();
    m_marked = nullptr;
  }

  void Mark(int step) {
    const Widgets all = FindUsable();
    if (m_shown) m_shown->Destroy();
    if (all.empty()) return;
    const int count = static_cast<int>(all.size());
    const auto last = std::ranges::find(all, m_marked);
    const int next = last != all.end() ? static_cast<int>(last - all.begin()) + step : step > 0 ? 0 : -1;
    m_marked = all[static_cast<std::size_t>((next + count) % count)];
    if (!engine::CanTap(m_marked->Object())) engine::ScrollTo(m_marked->Object());
    m_shown = SceneObject::Copy(*m_mark, {.parent = m_marked->Object()});
    m_markedAt = Clock::RealNow();
  }

  void Slide(int way) {
    constexpr float Step = 0.05f;  // for sliders without steps of their own
    if (const auto steps = m_marked->Object().FindInParents<SliderWrapper>())
      return way > 0 ? steps->OnRightControl() : steps->OnLeftControl();
    if (auto* slider = dynamic_cast<Slider*>(m_marked.Get())) {
      slider->Set(slider->Value() + static_cast<float>(way) * Step * (slider->Max() - slider->Min()));
    }
  }

  Ref<SceneObject> m_mark, m_shown;
  Ref<Widget> m_marked;
  double m_markedAt = 0;
  bool m_isTyping = false;
};
const Registered<KeyboardCursor> registered;

}  // namespace
}  // namespace game
