#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "engine/animation/Motion.h"
#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Animator;
class CanvasGroup;
class Text;
class UiRect;
}  // namespace engine

namespace game {

// The icon below it leaves upwards and comes back from below, or the other way round.
class IconVerticalAnimator : public Component {
 public:
  void AnimateUp();
  void AnimateDown();

  void OnCreate() override;

 private:
  Routine Leave(float direction);
  Routine MoveTo(float y);

  Ref<engine::CanvasGroup> m_icon;
  Ref<engine::UiRect> m_rect;
  float m_baseY = 0;
};

// An object that slides along a curve from A to B.
class BezierMoverUI : public Component {
 public:
  void SetRatio(float ratio) { m_ratio = ratio; }  // 0: at A, 1: at B

  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = BezierMoverUI;
    field(Names<&T::m_pointATransform, &T::m_pointBTransform, &T::m_curvePointTransform, &T::m_object>);
  }

 private:
  Ref<SceneObject> m_pointATransform, m_pointBTransform, m_curvePointTransform, m_object;
  float m_ratio = 0;
};

// A clip moves GlitchAmount; the image's material, which others may share, follows.
class GlitchAnimator : public Component {
 public:
  float GlitchAmount = 0;
  void OnFrame() override;
  void OnDestroy() override;
  static void Fields(auto&& field) { field(Names<&GlitchAnimator::GlitchAmount>); }

 private:
  Ref<engine::Material> m_own;
};

// For one flight.
class FlyingIcon : public Component {
 public:
  void Fly(Ref<engine::Sprite>, Vec3 from, Vec3 to);

  static void Fields(auto&& field) {
    field(Names<&FlyingIcon::m_flyingTime, &FlyingIcon::m_xCurve, &FlyingIcon::m_yCurve>);
  }

 private:
  Routine FlyThere(Vec3 from, Vec3 to);

  float m_flyingTime = 1;
  Curve m_xCurve, m_yCurve;
};

// A number that counts up from 0, also while the game stands still.
class SmoothNumberView : public Component {
 public:
  void SetNumber(int target);

  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&SmoothNumberView::m_targetText>); }

 private:
  Ref<engine::Text> m_targetText;
  float m_target = 0, m_current = 0;
};

// "Loading", with dots that come and go.
class LoadText : public Component {
 public:
  void SetAdditionalLoadingText(std::string_view text) { m_additionalLoadingText = text; }  // instead of the usual one

  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&LoadText::m_text, &LoadText::m_dotsText>); }

 private:
  Routine ShowDots();
  Ref<engine::Text> m_text, m_dotsText;
  std::string m_additionalLoadingText;
};

struct TweeningRectData {  // a rectangle that slides in
  Ref<engine::UiRect> m_Rect;
  Vec2 m_StartAnchore{0}, m_EndAnchore{0};
  float time = 0, delay = 0;  // seconds
  Ease easeType = Ease::Linear;

  static void Fields(auto&& field) {
    using T = TweeningRectData;
    field(Names<&T::m_Rect, &T::m_StartAnchore, &T::m_EndAnchore, &T::time, &T::delay, &T::easeType>);
  }
};
Routine SlideIn(TweeningRectData rect);  // shows it, too

}  // namespace game
