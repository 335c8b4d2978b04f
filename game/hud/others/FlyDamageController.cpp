#include <string>

#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/net/NetObject.h"
#include "engine/render/Camera.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/Pool.h"
#include "game/hud/IBattleWidget.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {
namespace {

// A number that tells what a hit took from a thing. It drifts away from that thing and fades.
class FlyDamageController final : public Component {
 public:
  void Initialize(int damage, Ref<SceneObject> reference, Ref<Camera> camera, bool headHit) {
    m_worldReference = reference;
    m_camera = camera;
    m_currentTime = 0;
    m_offset = Vec2(0);
    Random& random = Random::Shared();
    m_direction =
        m_startSpeed * Vec2(random.Between(m_randomX.x, m_randomX.y), random.Between(m_randomY.x, m_randomY.y));
    m_text->text = std::to_string(damage);
    m_text->color = headHit ? m_headColor : m_bodyColor;
    SamplePosition();
  }
  void OnFrame() override {
    m_currentTime += Clock::FrameTime();
    if (!m_worldReference || !m_camera || m_currentTime > m_lifetime) return PoolManager::Unspawn(Object());
    const float share = m_currentTime / m_lifetime;
    Object().SetLocalScale(Vec3(m_scaleAnimation.At(share)));
    m_offset += m_direction * m_speedCurve.At(share) * 60.0f * Clock::FrameTime();
    m_text->color.a = m_lifetimeAlpha.At(share);
    SamplePosition();
  }
  static void Fields(auto&& field) {
    using T = FlyDamageController;
    field(Names<&T::m_headColor, &T::m_bodyColor, &T::m_text, &T::m_startSpeed, &T::m_lifetime, &T::m_lifetimeAlpha,
                &T::m_speedCurve, &T::m_scaleAnimation, &T::m_worldReferenceOffset, &T::m_randomX, &T::m_randomY>);
  }

 private:
  void SamplePosition() {
    const Vec3 at = m_worldReference->Position() + m_worldReferenceOffset;
    const Vec2 place = UIUtils::WorldToCanvas(*RectOf(*Object().Parent()), at, *m_camera);
    RectOf(Object())->SetAnchoredPosition(place + m_offset);
  }

  Color m_headColor{1, 0, 0, 1}, m_bodyColor;
  Ref<Text> m_text;
  float m_startSpeed = 3;                                 // canvas units in 1/60 s
  float m_lifetime = 1;                                   // seconds
  Curve m_lifetimeAlpha, m_speedCurve, m_scaleAnimation;  // over the number's lifetime, from 0 to 1
  Vec3 m_worldReferenceOffset{0};
  Vec2 m_randomX{-1, 1}, m_randomY{-1, 1};  // ranges for a number's random direction
  Ref<SceneObject> m_worldReference;
  Ref<Camera> m_camera;
  float m_currentTime = 0;
  Vec2 m_direction{0}, m_offset{0};
};
const Registered<FlyDamageController> registeredNumber;

// Shows what the local player's shots take from domes and mines. For players EnemyInfoController does so.
class DamagedThingsView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_eye = localPlayer.CameraInfo()->mainCamera;
    Broadcaster::On<LocalDamageMessageSended>() += {this, &DamagedThingsView::OnHit};
  }
  static void Fields(auto&& field) { field(Names<&DamagedThingsView::m_flyDamage>); }

 private:
  void OnHit(const LocalDamageMessageSended& hit) {
    constexpr double Pause = 0.6;  // seconds; hits that are less than this apart add up to one number
    if (!hit.victim || hit.victim->Object().Find<IGamePlayerController>()) return;
    const bool goesOn = m_burst.victim == hit.victim && Clock::Now() < m_burst.last + Pause;
    if (!goesOn) {
      auto& number = PoolManager::GetPool(*m_flyDamage).SpawnInParent<FlyDamageController>(Object());
      m_burst = {.number = number, .victim = hit.victim};
    }
    m_burst.damage += hit.damage;
    m_burst.last = Clock::Now();
    m_burst.number->Initialize(m_burst.damage, hit.victim->Object(), m_eye, hit.isCritical);
  }

  Ref<SceneObject> m_flyDamage;
  Ref<Camera> m_eye;
  struct {
    Ref<FlyDamageController> number;
    Ref<NetObject> victim;
    int damage = 0;
    double last = 0;
  } m_burst;
};
const Registered<DamagedThingsView> registered;

}  // namespace
}  // namespace game
