#include <cmath>

#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Darkens those edges of a list behind which there are more entries.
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
  // Moves `shown` towards `now`, and at last right onto it: an edge whose alpha never became 0 would always be drawn.
  static void Follow(float& shown, float now, float perSecond) {
    shown = std::abs(now - shown) < 0.001f ? now : Lerp(shown, now, perSecond * Clock::FrameTime());
  }
  void Show(const Ref<CanvasGroup>& edge, float free, float beyond) const {
    if (edge) edge->SetAlpha(free > 0 ? beyond / m_threshold : 0);
  }

  Ref<ScrollView> m_scrollToObserve;
  Ref<CanvasGroup> m_upperGradient, m_bottomnGradient, m_rightGradient, m_leftGradient;
  Ref<Mask> m_mask;  // off while the whole list is in view, so that its entries' glow isn't cut off
  float m_horizontalGradientFadeSpeed = 10, m_verticalGradientFadeSpeed = 10;
  float m_threshold = 0.2f;  // 0.2: an edge is darkest once a fifth of the scrolling range is hidden beyond it
  Vec2 m_shown{0};           // follows the list's scroll position with a delay
};

const Registered<ScrollGradients> registered;

}  // namespace
}  // namespace game
