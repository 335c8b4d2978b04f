#include "game/weapons/guns/Projectile.h"

#include "engine/net/NetObject.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/battle/BattleEvents.h"
#include "game/data/ProjectLayers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/PlayerTags.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// Flies out of a weapon and hurts whom it runs into, until it has touched the ground. The thrower's client decides.
class Projectile final : public BaseGameObject, public NetCalls, public CollisionEnter {
 public:
  using Needs = Beside<NetObject, Body>;

  void ListCalls(Calls& calls) override { calls.On<From::Controller, &Projectile::Throw>(); }

  void OnCollisionEnter(Collider& other) override {
    const SceneObject& root = other.Object().Root();
    const Ref<NetObject> view = Object().Find<NetObject>();
    if (root.tag == PlayerTags::LOCAL_PLAYER) return;
    if (!view->IsMine()) return Object().SetActive(false);  // its end is told by the thrower
    if (root.tag == PlayerTags::ENEMY) {
      const Ref<NetObject> enemy = root.Find<NetObject>();
      if (!enemy || m_hitFloor) return;
      PhotonMessages::SendDamageMessage(*enemy, To::All, {.damage = m_damage, .from = m_start, .slot = slot});
      return Broadcaster::Raise(DealDamageToSomebody{enemy->Object().Find<IGamePlayerController>()});
    }
    const int layer = other.Object().layer;
    if (m_hitFloor || (layer != ProjectLayers::LEVEL_LAYER && layer != ProjectLayers::WATER_LAYER)) return;
    m_hitFloor = true;
    Call(m_disposalTime, [view] { view->DestroyForAll(); });
  }

  WeaponSlotType slot = WeaponSlotType::Ability;  // what it was thrown with; only its thrower knows

  static void Fields(auto&& field) { field(Names<&Projectile::m_damage, &Projectile::m_disposalTime>); }

  void Throw(float x, float y, float z, float velocityX, float velocityY, float velocityZ) {
    constexpr float tumbles = 0.05f;
    const Vec3 velocity(velocityX, velocityY, velocityZ);
    m_start = {x, y, z};
    Object().SetPosition(m_start);
    Object().SetRotation(LookRotation(velocity));
    Body& body = *Object().Find<Body>();
    body.SetVelocity(velocity);
    body.AddTurnImpulse(Object().Right() * tumbles);
  }

 private:
  int m_damage = 0;
  float m_disposalTime = 0;  // seconds on the ground
  Vec3 m_start{0};
  bool m_hitFloor = false;
};

// Clears away what lies about when a battle begins or ends.
class ProjectileLifeController final : public BaseGameObject {
 public:
  void OnCreate() override {
    Broadcaster::On<BattleStarted>() += {this, &ProjectileLifeController::Vanish};
    Broadcaster::On<BattleFinished>() += {this, &ProjectileLifeController::Vanish};
  }

 private:
  void Vanish() { Object().Find<NetObject>()->DestroyForAll(); }
};

const Registered<Projectile> projectile;
const Registered<ProjectileLifeController> life;

}  // namespace

void ThrowFrom(const IWeaponController& gun, std::string_view prefabName, Vec3 start, const Ray& look, float speed) {
  constexpr float Farthest = 40;
  const auto hit = Physics::Cast(look, Farthest, WeaponController::ShootableLayers());
  const Vec3 way = look.origin + look.direction * (hit ? hit->distance : Farthest) - start;
  const float seconds = glm::length(way) / speed;
  const Vec3 velocity = way / seconds - Physics::Gravity() * seconds / 2.0f;
  const Ref<SceneObject> thrown = NetObject::Create(prefabName, start, LookRotation(velocity));
  if (!thrown) return;
  thrown->Find<Projectile>()->slot = gun.SlotType();
  thrown->Find<NetObject>()->Call<&Projectile::Throw>(To::All, start.x, start.y, start.z, velocity.x, velocity.y,
                                                      velocity.z);
}

}  // namespace game
