#include "game/hud/self/ArrowDamageController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/Pool.h"

namespace game {
namespace {

// Goes on pointing there while one turns, and fades.
class DamageArrow final : public Component {
 public:
  void Point(Ref<SceneObject> eye, Vec3 damagePoint) {
    m_eye = eye;
    m_damagePoint = damagePoint;
    m_age = 0;
    Draw();
  }
  void OnFrame() override {
    if (!m_eye) return;
    m_age += Clock::FrameTime();
    Draw();
    if (m_age >= m_time) PoolManager::Unspawn(Object());
  }
  static void Fields(auto&& field) {
    field(Names<&DamageArrow::m_time, &DamageArrow::m_dissolveCurve, &DamageArrow::m_canvasGroup>);
  }

 private:
  void Draw() {
    const float angle = ArrowDamageController::GetAngle(*m_eye, m_damagePoint);
    Object().SetLocalRotation(FromEuler({0, 0, -angle}));
    m_canvasGroup->SetAlpha(1 - m_dissolveCurve.At(m_age / m_time));
  }

  float m_time = 2, m_age = 0;
  Curve m_dissolveCurve{{0, 0}, {1, 1}};
  Ref<CanvasGroup> m_canvasGroup;
  Ref<SceneObject> m_eye;
  Vec3 m_damagePoint{0};
};
const Registered<DamageArrow> registeredArrow;

}  // namespace

float ArrowDamageController::GetAngle(const SceneObject& eye, Vec3 damagePoint) {
  const Vec3 flat(1, 0, 1), way = (damagePoint - eye.Position()) * flat;
  return AngleUtils::angle360(eye.Forward() * flat, way, eye.Right());
}

void ArrowDamageController::Show(Ref<SceneObject> eye, Vec3 damagePoint) {
  PoolManager::GetPool(*m_damageArrowTemplate)
      .SpawnInParent<DamageArrow>(*m_accurateDamageArrow)
      .Point(eye, damagePoint);
  m_count = Clock::Now() < m_burstUntil ? m_count + 1 : 1;
  m_burstUntil = Clock::Now() + m_preset->damageResetTime;
  const float strength = static_cast<float>(m_count) / static_cast<float>(std::max(m_preset->maxCount, 1));
  m_conditionalArrows[SideOf(GetAngle(*eye, damagePoint))]->color.a = std::min(strength, 1.0f);
}

// The four sides are as wide as the preset says; corners fill what is left between them.
std::size_t ArrowDamageController::SideOf(float angle) const {
  const float ahead = m_preset->horizontal, aside = m_preset->vertical, corner = 90 - (ahead + aside) / 2;
  const std::array widths{ahead, corner, aside, corner};
  float end = ahead / 2;
  for (std::size_t i = 0; i < m_conditionalArrows.size(); end += widths[++i % widths.size()]) {
    if (angle < end) return i;
  }
  return 0;
}

void ArrowDamageController::OnFrame() {
  for (const Ref<Image>& side : m_conditionalArrows) side->color.a = std::max(side->color.a - Clock::FrameTime(), 0.0f);
}

static const Registered<ArrowDamageController> registered;

}  // namespace game
