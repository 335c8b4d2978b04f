#include "game/gui/widgets/effects/Animations.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/texts/Locale.h"

namespace game {
namespace {

constexpr float IconSpeed = 500;  // canvas units a second
constexpr float DotsSeconds = 0.4f;
constexpr std::string_view LoadingKey = "loading_text";

}  // namespace

void IconVerticalAnimator::OnCreate() {
  if (!m_iconCanvasGroup) m_iconCanvasGroup = Object().FindInChildren<CanvasGroup>(Which::All);
  m_rect = RectOf(m_iconCanvasGroup->Object());
  m_baseY = m_rect->AnchoredPosition().y;
}

void IconVerticalAnimator::AnimateUp() {
  StopRoutines();
  StartRoutine(Leave(1));
}

void IconVerticalAnimator::AnimateDown() {
  StopRoutines();
  StartRoutine(Leave(-1));
}

Routine IconVerticalAnimator::Leave(float direction) {
  co_await MoveTo(m_baseY + direction * m_verticalPositionThreshold);
  m_rect->SetAnchoredPosition({m_rect->AnchoredPosition().x, m_baseY - direction * m_verticalPositionThreshold});
  co_await MoveTo(m_baseY);
}

Routine IconVerticalAnimator::MoveTo(float target) {
  for (Vec2 at = m_rect->AnchoredPosition(); !Approximately(at.y, target); co_await nextFrame()) {
    at.y = MoveTowards(at.y, target, IconSpeed * Clock::FrameTime());
    m_rect->SetAnchoredPosition(at);
    m_iconCanvasGroup->SetAlpha(1 - std::abs((at.y - m_baseY) / m_verticalPositionThreshold));
  }
}

void BezierMoverUI::MovingObjectData::SetRatio(float ratio) { m_ratio = std::clamp(ratio, 0.0f, 1.0f); }

Vec3 BezierMoverUI::GetPosition(float ratio, Vec3 a, Vec3 b, Vec3 curve) {
  const float rest = 1 - ratio;
  return rest * rest * a + 2 * rest * ratio * curve + ratio * ratio * b;
}

void BezierMoverUI::OnStart() {
  for (Ref<SceneObject>* point : {&m_pointATransform, &m_pointBTransform, &m_curvePointTransform}) {
    if (!*point) *point = SceneObject::Create("Point", Object());
  }
}

void BezierMoverUI::OnFrame() {
  for (const MovingObjectData& object : m_objects) {
    if (object.transform) object.transform->SetPosition(GetPosition(object.Ratio(), PointA(), PointB(), CurvePoint()));
  }
}

void GraphicsFlipper::SetFlipMethod(FlipMethods method) {
  m_flipMethod = method;
  Apply();
}

void GraphicsFlipper::SetHorizontal(bool flipped) {
  m_horizontal = flipped;
  Apply();
}

void GraphicsFlipper::SetVeritical(bool flipped) {
  m_veritical = flipped;
  Apply();
}

void GraphicsFlipper::Apply() {
  if (m_flipMethod != FlipMethods::Scale) return;
  const Vec3 scale(m_horizontal ? -1 : 1, m_veritical ? -1 : 1, 1);
  const bool isTurnedBack = m_rotationFlipAffect && (m_horizontal || m_veritical);
  Object().SetLocalScale(scale);
  Object().SetLocalRotation(AngleAxis(isTurnedBack ? -m_originalRotation : m_originalRotation, {0, 0, 1}));
  if (m_persistentContent) m_persistentContent->SetLocalScale(scale);
}

void GraphicsFlipper::Change(UiMesh& mesh) const {
  if (m_flipMethod == FlipMethods::Scale) return;  // Apply has done it
  const Rect area = RectOf(Object())->Area();
  // x: left plus right edge, y: lower plus upper edge. Subtracting a vertex from this mirrors it.
  const Vec2 corners = 2.0f * area.min + area.size;
  for (UiVertex& vertex : mesh) {
    Vec2& mirrored = m_flipMethod == FlipMethods::Geometry ? vertex.position : vertex.uv;
    const Vec2 sum = m_flipMethod == FlipMethods::Geometry ? corners : Vec2(1);
    if (m_horizontal) mirrored.x = sum.x - mirrored.x;
    if (m_veritical) mirrored.y = sum.y - mirrored.y;
  }
}

void GlitchAnimator::OnFrame() {
  const Ref<Image> image = Object().Find<Image>();
  if (!image) return;
  if (!m_own) image->material = m_own = CopyAsset(*image->RenderedMaterial());  // other images share the usual one
  m_own->Set("_GlitchValue", GlitchAmount);
}

void GlitchAnimator::OnDestroy() {
  if (m_own) m_own->Destroy();
}

Ref<UiRect> FlyingIcon::RectTransform() const { return RectOf(Object()); }

Ref<engine::Sprite> FlyingIcon::Sprite() const { return Object().Find<Image>()->sprite; }

void FlyingIcon::Fly(Ref<engine::Sprite> sprite, Vec3 from, Vec3 to, std::function<void()> onComplete) {
  const Ref<Image> image = Object().Find<Image>();
  image->sprite = sprite;
  image->color = {};
  StopRoutines();
  StartRoutine(FlyThere(from, to, std::move(onComplete)));
}

Routine FlyingIcon::FlyThere(Vec3 from, Vec3 to, std::function<void()> onComplete) {
  const double start = Clock::Now();
  for (float share = 0; share < 1; co_await nextFrame()) {
    share = InverseLerp(0, m_flyingTime, static_cast<float>(Clock::Now() - start));
    const Vec2 way(m_xCurve.At(share), m_yCurve.At(share));
    Object().SetPosition(Vec3(glm::mix(Vec2(from), Vec2(to), way), 0));
  }
  Object().Destroy();
  if (onComplete) onComplete();
}

void SmoothNumberView::SetNumber(int target, bool forceFromZero) {
  m_target = target;
  SetCurrentAndUpdateText(forceFromZero ? 0 : m_current);
  m_running = static_cast<float>(m_current);
}

void SmoothNumberView::SetNumber(int target, std::function<void()> onComplete) {
  m_target = target;
  m_completed = std::move(onComplete);
  SetCurrentAndUpdateText(0);
  m_running = 0;
}

void SmoothNumberView::SetCurrentAndUpdateText(int number) {
  if (!m_targetText) m_targetText = Object().FindInChildren<Text>(Which::All);
  m_current = number;
  m_targetText->text = std::to_string(number);
  const std::function<void()> completed = m_completed;  // a copy: the call may begin the next count
  if (Completed() && completed) completed();
}

void SmoothNumberView::OnFrame() {
  if (Completed()) return;
  m_running = MoveTowards(m_running, static_cast<float>(m_target), Clock::RealFrameTime() * m_valueChangeSpeed);
  const int shown = RoundHalfEven(m_running);
  if (shown != m_current) SetCurrentAndUpdateText(shown);
}

void LoadText::OnStart() { StartRoutine(ShowDots()); }

Routine LoadText::ShowDots() {
  while (!Locale::ContainsKey(LoadingKey)) co_await nextStep();
  const std::string usual = Locale::TryGet(LoadingKey);
  for (int dots = 0;; dots = (dots + 1) % 4) {
    m_text->text = m_additionalLoadingText.empty() ? usual : m_additionalLoadingText;
    m_dotsText->text = dots == 0 ? " " : std::string(static_cast<std::size_t>(dots), '.');
    co_await seconds(DotsSeconds);
  }
}

void GenericAnimatedView::Show() { Object().Find<Animator>()->Play(m_animStateName); }

Routine SlideIn(TweeningRectData rect) {
  const Vec2 place = rect.m_Rect->AnchoredPosition();
  const Vec2 start = place + rect.m_StartAnchore, end = place + rect.m_EndAnchore;
  rect.m_Rect->Object().SetActive(true);
  rect.m_Rect->SetAnchoredPosition(start);
  if (rect.delay > 0) co_await seconds(rect.delay);
  for (float passed = 0; passed < rect.time && rect.m_Rect; passed += Clock::FrameTime()) {
    rect.m_Rect->SetAnchoredPosition(glm::mix(start, end, Eased(rect.easeType, passed / rect.time)));
    co_await nextFrame();
  }
  if (rect.m_Rect) rect.m_Rect->SetAnchoredPosition(end);
}

static const Registered<IconVerticalAnimator> registeredIcon;
static const Registered<BezierMoverUI> registeredBezier;
static const Registered<GraphicsFlipper> registeredFlipper;
static const Registered<GlitchAnimator> registeredGlitch;
static const Registered<FlyingIcon> registeredFlying;
static const Registered<SmoothNumberView> registeredNumber;
static const Registered<LoadText> registeredLoading;
static const Registered<GenericAnimatedView> registeredView;

}  // namespace game
