#include "game/hud/self/ArrowDamageController.h"

#include <algorithm>
#include <array>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/Pool.h"

namespace game {
namespace {

// The direction of damagePoint in degrees: clockwise from straight ahead, 0 to 360.
float GetAngle(const SceneObject& eye, Vec3 damagePoint) {
  const Vec3 flat(1, 0, 1), way = (damagePoint - eye.Position()) * flat;
  return AngleUtils::angle360(eye.Forward() * flat, way, eye.Right());
}

// An arrow that goes on pointing to where a hit came from while the player turns. It fades, or its animator hides it.
class DamageArrow final : public Component {
 public:
  void Point(Ref<SceneObject> eye, Vec3 damagePoint) {
    m_eye = eye;
    m_damagePoint = damagePoint;
    m_randomDelta = m_randomAngle * Random::Shared().Between(-1, 1);
    m_age = 0;
    if ((m_animator = Object().FindInChildren<Animator>())) m_animator->Rebind();
    Object().SetLocalScale(Vec3(m_scale));
    Draw();
  }
  void OnFrame() override {
    if (!m_eye) return;
    m_age += Clock::FrameTime();
    Draw();
    if (m_age >= m_time) PoolManager::Unspawn(Object());
  }
  static void Fields(auto&& field) {
    using T = DamageArrow;
    field(Names<&T::m_randomAngle, &T::m_time, &T::m_dissolveCurve, &T::m_canvasGroup, &T::m_scale>);
  }

 private:
  void Draw() {
    Object().SetLocalRotation(FromEuler({0, 0, m_randomDelta - GetAngle(*m_eye, m_damagePoint)}));
    if (!m_animator) m_canvasGroup->SetAlpha(1 - m_dissolveCurve.At(m_age / m_time));
  }

  float m_randomAngle = 0;  // degrees; the most that m_randomDelta can be, to either side
  float m_randomDelta = 0;  // degrees by which the arrow misses the hit's direction
  float m_time = 2, m_age = 0, m_scale = 0.7f;
  Curve m_dissolveCurve{{0, 0}, {1, 1}};
  Ref<CanvasGroup> m_canvasGroup;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_eye;
  Vec3 m_damagePoint{0};
};
const Registered<DamageArrow> registeredArrow;

}  // namespace

void ArrowDamageController::OnStart() {
  constexpr int AtOnce = 5;
  PoolManager::GetPool(*m_damageArrowTemplate).Allocate(AtOnce);
}

void ArrowDamageController::Show(Ref<SceneObject> eye, Vec3 damagePoint) {
  FitScreen();
  PoolManager::GetPool(*m_damageArrowTemplate)
      .SpawnInParent<DamageArrow>(*m_accurateDamageArrow)
      .Point(eye, damagePoint);
  m_count = Clock::Now() < m_burstUntil ? m_count + 1 : 1;
  m_burstUntil = Clock::Now() + m_preset->damageResetTime;
  const float strength = static_cast<float>(m_count) / static_cast<float>(std::max(m_preset->maxCount, 1));
  m_conditionalArrows[SideOf(GetAngle(*eye, damagePoint))]->color.a = std::min(strength, 1.0f);
}

// On low, wide screens the ring of arrows is smaller, so that it doesn't cover the clock and the signs below it.
void ArrowDamageController::FitScreen() {
  constexpr float Radius = 395, Top = 165;
  const float room = RectOf(*Object().Parent())->Size().y / 2 - Top;
  Object().SetLocalScale(Vec3(std::min(room / Radius, 1.0f)));
}

void ArrowDamageController::OnFrame() {
  for (const Ref<Image>& side : m_conditionalArrows) side->color.a = std::max(side->color.a - Clock::FrameTime(), 0.0f);
}

// Index in m_conditionalArrows of the glow for hits from `angle`. The preset says how many degrees belong to the glows
// ahead, behind and at the sides; the rest belongs to those at the corners.
std::size_t ArrowDamageController::SideOf(float angle) const {
  const float ahead = m_preset->horizontal, aside = m_preset->vertical, corner = 90 - (ahead + aside) / 2;
  const std::array widths{ahead, corner, aside, corner};
  float end = ahead / 2;
  for (std::size_t i = 0; i < m_conditionalArrows.size(); end += widths[++i % widths.size()]) {
    if (angle < end) return i;
  }
  return 0;
}

static const Registered<ArrowDamageController> registered;

}  // namespace game
