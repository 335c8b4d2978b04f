#include "engine/animation/Motion.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "game/data/weapons/WeaponControllerContainers.h"
#include "game/player/IGamePlayerController.h"
#include "game/weapons/firstperson/CurveEvaluator.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"

namespace game {
namespace {

// Shakes the local player's camera: it dips on landing, and rolls after a hit or an explosion that hurts.
class UFPSCustomCameraController final : public UFPSCustomCharacterBehaviour {
 public:
  void OnGrounded(float) override { m_fall.Restart(); }

  void OnExplosion(float) override {
    const float power = m_data->explosionPower;
    if (power <= 0) return;
    m_spring.damping = Vec3(m_data->explosionDamping);
    m_spring.stiffness = Vec3(m_data->explosionStiffness);
    const float roll = Random::Shared().Between(power, power * m_data->explosionMaxRollRorce);
    m_spring.Push({0, 0, Random::Shared().Below(2) ? roll : -roll});
  }

  void OnCreate() override {
    UFPSCustomCharacterBehaviour::OnCreate();
    m_defaultPosition = Object().LocalPosition();
    m_player = Object().FindInParents<IGamePlayerController>();
    if (m_player) m_player->LocalPlayerGetsDamage += {this, &UFPSCustomCameraController::OnHit};
  }

  void OnFrame() override {
    constexpr float Step = 1 / 60.0f;  // seconds; the spring was tuned with such steps
    InSteps(Step, [this] { Object().SetLocalRotation(FromEuler(m_spring.Advance())); });
    const float fall = m_fall.Update(m_data->fallImpactAimationCurve, m_data->fallImpactAnimationCurveMultipler,
                                     m_data->fallImpactAnimationTime);
    Object().SetLocalPosition(m_defaultPosition + Vec3(0, fall, 0));
  }

  static void Fields(auto&& field) { field(Names<&UFPSCustomCameraController::m_data>); }

 private:
  void OnHit(const PlayerDamageEventData& hit) {
    const double pause = Clock::Now() - m_lastHitTime;
    if (pause > m_data->maxPause) m_damageStreak = 0;
    m_damageStreak += hit.Damage;
    if (pause < m_data->cooldown) return;
    m_lastHitTime = Clock::Now();
    if (m_damageStreak <= m_data->minHpPercent * static_cast<float>(m_player->Health().maxHp)) return;
    m_spring.damping = Vec3(m_data->damping);
    m_spring.stiffness = Vec3(m_data->stiffness);
    const float side = Object().ToLocal(hit.DamageSourcePosition).x > 0 ? 1 : -1;
    m_spring.PushSoftly({0, 0, m_data->power * side}, static_cast<int>(m_data->hitFrames));
  }

  Ref<UFPSCustomCameraControllerContainer> m_data;
  Ref<IGamePlayerController> m_player;
  Vec3 m_defaultPosition{0};
  CurveEvaluator m_fall;
  TurnSpring m_spring;
  double m_lastHitTime = -1e9;
  float m_damageStreak = 0;  // the damage of hits that follow each other
};

const Registered<UFPSCustomCameraController> registered;

}  // namespace
}  // namespace game
