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
class CanvasGroup;
class Text;
class UiRect;
}  // namespace engine

namespace game {

// An icon that leaves upwards and comes back from below, or the other way round.
class IconVerticalAnimator : public Component {
 public:
  void AnimateUp();
  void AnimateDown();

  void OnCreate() override;
  static void Fields(auto&& field) {
    field(Names<&IconVerticalAnimator::m_iconCanvasGroup>, Optional);  // unset: the first CanvasGroup below this object
    field(Names<&IconVerticalAnimator::m_verticalPositionThreshold>);
  }

 private:
  Routine Leave(float direction);
  Routine MoveTo(float y);

  Ref<engine::CanvasGroup> m_iconCanvasGroup;
  Ref<engine::UiRect> m_rect;
  float m_verticalPositionThreshold = 45, m_baseY = 0;
};

// Objects that slide along a curve from A to B.
class BezierMoverUI : public BaseGameObject {
 public:
  struct MovingObjectData {
    Ref<SceneObject> transform;
    float Ratio() const { return m_ratio; }
    void SetRatio(float ratio);  // kept within 0..1

    static void Fields(auto&& field) {
      field(Names<&MovingObjectData::transform>);
      field(Names<&MovingObjectData::m_ratio>);
    }

   private:
    float m_ratio = 0;
  };
  std::vector<MovingObjectData>& Objects() { return m_objects; }
  Vec3 PointA() const { return m_pointATransform->Position(); }
  Vec3 PointB() const { return m_pointBTransform->Position(); }
  Vec3 CurvePoint() const { return m_curvePointTransform->Position(); }
  void SetPointA(Vec3 at) { m_pointATransform->SetPosition(at); }
  void SetPointB(Vec3 at) { m_pointBTransform->SetPosition(at); }
  void SetCurvePoint(Vec3 at) { m_curvePointTransform->SetPosition(at); }
  static Vec3 GetPosition(float ratio, Vec3 a, Vec3 b, Vec3 curve);

  void OnStart() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    field(Names<&BezierMoverUI::m_pointATransform, &BezierMoverUI::m_pointBTransform,
                &BezierMoverUI::m_curvePointTransform>,
          Optional);
    field(Names<&BezierMoverUI::m_objects>);
  }

 private:
  Ref<SceneObject> m_pointATransform, m_pointBTransform, m_curvePointTransform;
  std::vector<MovingObjectData> m_objects;
};

// Mirrors the graphic beside it: its picture (UV0), its shape (Geometry), or all but m_persistentContent (Scale).
class GraphicsFlipper : public UiEffect {
 public:
  enum class FlipMethods { UV0, Geometry, Scale };
  void SetFlipMethod(FlipMethods);
  void SetHorizontal(bool);
  void SetVeritical(bool);

  void Change(UiMesh&) const override;
  void OnEnable() override { Apply(); }
  static void Fields(auto&& field) {
    using T = GraphicsFlipper;
    field(Names<&T::m_flipMethod, &T::m_horizontal, &T::m_veritical, &T::m_rotationFlipAffect, &T::m_originalRotation>);
    field(Names<&T::m_persistentContent>, Optional);
  }

 private:
  void Apply();

  FlipMethods m_flipMethod = FlipMethods::UV0;
  bool m_horizontal = false, m_veritical = false, m_rotationFlipAffect = true;
  float m_originalRotation = 0;  // degrees
  Ref<SceneObject> m_persistentContent;
};

// An animation clip changes GlitchAmount, and this passes it on to the material of the image beside it.
class GlitchAnimator : public Component {
 public:
  float GlitchAmount = 0;
  void OnFrame() override;
  void OnDestroy() override;
  static void Fields(auto&& field) { field(Names<&GlitchAnimator::GlitchAmount>); }

 private:
  Ref<engine::Material> m_own;
};

// An icon that flies once and then is gone.
class FlyingIcon : public Component {
 public:
  void Fly(Ref<engine::Sprite>, Vec3 from, Vec3 to, std::function<void()> onComplete = {});
  Ref<engine::UiRect> RectTransform() const;
  float FlyingTime() const { return m_flyingTime; }
  Ref<engine::Sprite> Sprite() const;

  static void Fields(auto&& field) {
    field(Names<&FlyingIcon::m_flyingTime, &FlyingIcon::m_xCurve, &FlyingIcon::m_yCurve>);
  }

 private:
  Routine FlyThere(Vec3 from, Vec3 to, std::function<void()> onComplete);

  float m_flyingTime = 1;
  Curve m_xCurve, m_yCurve;
};

// A number that counts up to its value, also while the game stands still.
class SmoothNumberView : public Component {
 public:
  void SetNumber(int target, bool forceFromZero = false);
  // Counts from 0, and calls `onComplete` after this count and all later ones.
  void SetNumber(int target, std::function<void()> onComplete);
  void Complete() { SetCurrentAndUpdateText(m_target); }
  bool Completed() const { return m_current == m_target; }
  void SetCurrentAndUpdateText(int);

  void OnFrame() override;
  static void Fields(auto&& field) {
    field(Names<&SmoothNumberView::m_targetText>, Optional);  // unset: the first Text below this object
    field(Names<&SmoothNumberView::m_valueChangeSpeed>);
  }

 private:
  Ref<engine::Text> m_targetText;
  float m_valueChangeSpeed = 100, m_running = 0;
  int m_target = 0, m_current = 0;
  std::function<void()> m_completed;
};

// "Loading", with dots that come and go.
class LoadText : public Component {
 public:
  void SetAdditionalLoadingText(std::string_view text) { m_additionalLoadingText = text; }  // instead of "Loading"

  void OnStart() override;
  static void Fields(auto&& field) { field(Names<&LoadText::m_text, &LoadText::m_dotsText>); }

 private:
  Routine ShowDots();
  Ref<engine::Text> m_text, m_dotsText;
  std::string m_additionalLoadingText;
};

// Plays one state of the animator beside it, from its start.
class GenericAnimatedView : public BaseGameObject {
 public:
  void Show();
  static void Fields(auto&& field) { field(Names<&GenericAnimatedView::m_animStateName, &GenericAnimatedView::Show>); }

 private:
  std::string m_animStateName = "Show";
};

struct TweeningRectData {  // a rectangle that slides in
  Ref<engine::UiRect> m_Rect;
  Vec2 m_StartAnchore{0}, m_EndAnchore{0};  // canvas units from its place before SlideIn
  float time = 0, delay = 0;                // seconds
  Ease easeType = Ease::Linear;
};
Routine SlideIn(TweeningRectData rect);  // also activates the rectangle

}  // namespace game
