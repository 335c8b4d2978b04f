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

constexpr float IconSpeed = 500, IconWay = 45;  // units a second, units
constexpr float CountSpeed = 100;               // a second
constexpr float DotsSeconds = 0.4f;
constexpr std::string_view LoadingKey = "loading_text";

}  // namespace

void IconVerticalAnimator::OnCreate() {
  m_icon = Object().FindInChildren<CanvasGroup>(Which::All);
  m_rect = RectOf(m_icon->Object());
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
  co_await MoveTo(m_baseY + direction * IconWay);
  m_rect->SetAnchoredPosition({m_rect->AnchoredPosition().x, m_baseY - direction * IconWay});
  co_await MoveTo(m_baseY);
}

Routine IconVerticalAnimator::MoveTo(float target) {
  for (Vec2 at = m_rect->AnchoredPosition(); !Approximately(at.y, target); co_await nextFrame()) {
    at.y = MoveTowards(at.y, target, IconSpeed * Clock::FrameTime());
    m_rect->SetAnchoredPosition(at);
    m_icon->SetAlpha(1 - std::abs((at.y - m_baseY) / IconWay));
  }
}

void BezierMoverUI::OnFrame() {
  const float rest = 1 - m_ratio;
  m_object->SetPosition(rest * rest * m_pointATransform->Position() +
                        2 * rest * m_ratio * m_curvePointTransform->Position() +
                        m_ratio * m_ratio * m_pointBTransform->Position());
}

void GlitchAnimator::OnFrame() {
  const Ref<Image> image = Object().Find<Image>();
  if (!image) return;
  if (!m_own) image->material = m_own = CopyAsset(*image->RenderedMaterial());  // the usual one is everybody's
  m_own->Set("_GlitchValue", GlitchAmount);
}

void GlitchAnimator::OnDestroy() {
  if (m_own) m_own->Destroy();
}

void FlyingIcon::Fly(Ref<engine::Sprite> sprite, Vec3 from, Vec3 to) {
  const Ref<Image> image = Object().Find<Image>();
  image->sprite = sprite;
  image->color = {};
  StopRoutines();
  StartRoutine(FlyThere(from, to));
}

Routine FlyingIcon::FlyThere(Vec3 from, Vec3 to) {
  const double start = Clock::Now();
  for (float share = 0; share < 1; co_await nextFrame()) {
    share = InverseLerp(0, m_flyingTime, static_cast<float>(Clock::Now() - start));
    const Vec2 way(m_xCurve.At(share), m_yCurve.At(share));
    Object().SetPosition(Vec3(glm::mix(Vec2(from), Vec2(to), way), 0));
  }
  Object().Destroy();
}

void SmoothNumberView::SetNumber(int target) {
  m_target = static_cast<float>(target);
  m_current = 0;
  m_targetText->text = "0";
}

void SmoothNumberView::OnFrame() {
  if (m_current == m_target) return;
  m_current = MoveTowards(m_current, m_target, Clock::RealFrameTime() * CountSpeed);
  m_targetText->text = std::to_string(RoundHalfEven(m_current));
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
static const Registered<GlitchAnimator> registeredGlitch;
static const Registered<FlyingIcon> registeredFlying;
static const Registered<SmoothNumberView> registeredNumber;
static const Registered<LoadText> registeredLoading;

}  // namespace game
