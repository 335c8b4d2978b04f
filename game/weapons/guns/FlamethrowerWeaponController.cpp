#include <algorithm>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/render/Camera.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/PlayerWeaponController.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// Burns all enemies in a cone before the player's eyes, at a steady rate, as long as Shoot is called in each frame.
class FlamethrowerWeaponController final : public WeaponController {
 public:
  // Tells other clients that no flame burns: some may have missed the end of the last one.
  void ActivateWeapon() override {
    WeaponController::ActivateWeapon();
    Tell<&PlayerWeaponController::OnHideFirePushEffect>();
  }

  void OnFrame() override {
    if (m_isStarted && Clock::Frame() > m_lastFrame + 1) Extinguish();
  }

  static void Fields(auto&& field) {
    WeaponController::Fields(field);
    field(Names<&FlamethrowerWeaponController::m_lengthCone, &FlamethrowerWeaponController::m_radiusCone>);
  }

 protected:
  bool Shoot(const Ray&) override {
    m_lastFrame = Clock::Frame();
    if (!m_isStarted) Ignite();
    const std::vector<Ref<NetObject>> victims = InCone();
    std::erase_if(m_detectedEnemies,
                  [&](const DataDamage& known) { return std::ranges::count(victims, known.view) == 0; });
    bool hasHurt = false;
    for (const Ref<NetObject>& victim : victims) hasHurt |= Burn(victim);
    if (Clock::Now() >= m_nextRoundTime) {
      m_nextRoundTime += Preset().timeForDamage;
      SpendRound();
      Shooted.Raise();
      if (Animation()) Animation()->AnimateShooting();
    }
    return hasHurt;
  }

  void ResetState() override {
    WeaponController::ResetState();
    if (m_isStarted) Extinguish();
  }

 private:
  struct DataDamage {
    Ref<NetObject> view;
    double nextDamageTime = 0;
  };

  void Ignite() {
    m_isStarted = true;
    // The time without a flame doesn't count: hits and rounds that fell due in it are due only now.
    const double now = Clock::Now();
    m_nextRoundTime = m_nextRoundTime > 0 ? std::max(m_nextRoundTime, now) : now + Preset().timeForDamage;
    for (DataDamage& known : m_detectedEnemies) known.nextDamageTime = std::max(known.nextDamageTime, now);
    PlayFire();
    Animate(true);
    Shooted.Raise();
    Tell<&PlayerWeaponController::OnShowFirePushEffect>();
  }

  void Extinguish() {
    m_isStarted = false;
    DisableFire();
    Animate(false);
    Tell<&PlayerWeaponController::OnHideFirePushEffect>();
  }

  void Animate(bool isBurning) const {
    const Ref<Animator> animator = Object().Find<Animator>();
    if (!animator || !animator->IsActiveAndEnabled()) return;
    if (isBurning) animator->SetTrigger("IsShoot");
    animator->SetBool("IsPressShoot", isBurning);
  }

  template <auto Method> void Tell() {
    if (Player().IsControlable()) Player().View()->Call<Method>(To::Others);
  }

  // All enemies in the flame, also behind walls. The muzzle may be inside an enemy who stands close. Rays from there
  // miss that enemy, so one more ray starts at the eyes.
  std::vector<Ref<NetObject>> InCone() const {
    const float length = m_lengthCone > 0 ? m_lengthCone : Numbers().MaxDistance();
    const SceneObject& eye = Player().CameraInfo()->mainCamera->Object();
    const Vec3 muzzle = Info().projectilePoint->Position(), end = eye.Forward() * length;
    const Vec3 right = eye.Right() * m_radiusCone, up = eye.Up() * m_radiusCone;
    std::vector<Ref<NetObject>> victims;
    for (const Ray& ray : {Ray{eye.Position(), end},
                           {muzzle, end},
                           {muzzle, end - right},
                           {muzzle, end + right},
                           {muzzle, end + up},
                           {muzzle, end - up}}) {
      for (const RayHit& hit : Physics::CastAll(ray, length, ShootableLayers())) {
        SceneObject& root = hit.Object().Root();
        const Ref<NetObject> view = root.Find<NetObject>();
        if (view && root.tag == PlayerTags::ENEMY && std::ranges::count(victims, view) == 0) victims.push_back(view);
      }
    }
    return victims;
  }

  bool Burn(const Ref<NetObject>& victim) {
    const double now = Clock::Now();
    auto known = std::ranges::find(m_detectedEnemies, victim, &DataDamage::view);
    if (known == m_detectedEnemies.end()) {
      m_detectedEnemies.push_back({victim, now});
      known = m_detectedEnemies.end() - 1;
    }
    if (now < known->nextDamageTime) return false;
    known->nextDamageTime += Preset().timeForDamage;
    PhotonMessages::SendDamageMessage(*victim, To::All,
                                      {.damage = Numbers().Damage(), .from = Object().Position(), .slot = SlotType()});
    return true;
  }

  float m_lengthCone = 0;     // metres; 0: the weapon's MaxDistance
  float m_radiusCone = 0.5f;  // metres, at the end of the cone
  bool m_isStarted = false;
  std::uint64_t m_lastFrame = 0;  // the last frame in which Shoot was called
  double m_nextRoundTime = 0;
  std::vector<DataDamage> m_detectedEnemies;
};

const Registered<FlamethrowerWeaponController> registered;

}  // namespace
}  // namespace game
