#include <cmath>

#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Over a list: its edges fade where there is more of it.
class ScrollGradients final : public Component {
 public:
  void OnEnable() override { m_shown = m_scrollToObserve->Position(); }

  void OnFrame() override {
    const Vec2 now = m_scrollToObserve->Position(), free = m_scrollToObserve->Free();
    Follow(m_shown.x, now.x, m_horizontalGradientFadeSpeed);
    Follow(m_shown.y, now.y, m_verticalGradientFadeSpeed);
    Show(m_bottomnGradient, free.y, m_shown.y);
    Show(m_upperGradient, free.y, 1 - m_shown.y);
    Show(m_leftGradient, free.x, m_shown.x);
    Show(m_rightGradient, free.x, 1 - m_shown.x);
    if (m_mask) m_mask->Enable(free != Vec2(0));
  }

  static void Fields(auto&& field) {
    using T = ScrollGradients;
    field(Names<&T::m_upperGradient, &T::m_bottomnGradient, &T::m_rightGradient, &T::m_leftGradient, &T::m_mask>,
          Optional);
    field(Names<&T::m_scrollToObserve, &T::m_horizontalGradientFadeSpeed, &T::m_verticalGradientFadeSpeed,
                &T::m_threshold>);
  }

 private:
  // Reaches `now` in the end, so that an invisible edge isn't drawn.
  static void Follow(float& shown, float now, float perSecond) {
    shown = std::abs(now - shown) < 0.001f ? now : Lerp(shown, now, perSecond * Clock::FrameTime());
  }
  void Show(const Ref<CanvasGroup>& edge, float free, float beyond) const {
    if (edge) edge->SetAlpha(free > 0 ? beyond / m_threshold : 0);
  }

  Ref<ScrollView> m_scrollToObserve;
  Ref<CanvasGroup> m_upperGradient, m_bottomnGradient, m_rightGradient, m_leftGradient;
  Ref<Mask> m_mask;  // off while the whole list is seen, so that its glow may reach beyond its edges
  float m_horizontalGradientFadeSpeed = 10, m_verticalGradientFadeSpeed = 10;
  float m_threshold = 0.2f;  // beyond this part of the way an edge is as dark as it gets
  Vec2 m_shown{0};           // the list's scroll position, which it follows a little later
};

const Registered<ScrollGradients> registered;

}  // namespace
}  // namespace game
