#include <algorithm>

#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Beside a list. The handle shows which part of the list is in view; pressing or dragging on the bar scrolls.
class Scrollbar final : public Component, public PointerDown, public PointerDrag {
 public:
  void OnFrame() override {
    const float length = HandleLength(), low = m_scroll->Position()[Axis()] * (1 - length);
    m_handle->Object().SetActive(length < 1);
    Vec2 from = m_handle->AnchorMin(), to = m_handle->AnchorMax();
    from[Axis()] = low;
    to[Axis()] = low + length;
    m_handle->SetAnchors(from, to);
  }
  void OnPointerDown(PointerEvent& pointer) override { OnDrag(pointer); }
  void OnDrag(PointerEvent& pointer) override {
    const UiRect& bar = *RectOf(Object());
    const std::optional<Vec2> at = bar.ToLocal(pointer.position);
    const float length = HandleLength();
    if (!at || length == 1) return;
    const float part = ((*at - bar.Area().min) / bar.Size())[Axis()];
    Vec2 position = m_scroll->Position();
    position[Axis()] = (part - length / 2) / (1 - length);
    m_scroll->SetPosition(position);
  }

  static void Fields(auto&& field) { field(Names<&Scrollbar::m_scroll, &Scrollbar::m_handle>); }

 private:
  int Axis() const { return m_scroll->vertical ? 1 : 0; }
  // As a part of the bar, 0 to 1.
  float HandleLength() const {
    constexpr float Least = 0.08f;  // a finger can still hold it
    const float seen = RectOf(m_scroll->Object())->Size()[Axis()];
    return std::max(seen / (seen + m_scroll->Free()[Axis()]), Least);
  }

  Ref<ScrollView> m_scroll;
  Ref<UiRect> m_handle;
};
const Registered<Scrollbar> registered;

}  // namespace
}  // namespace game
