#include "game/weapons/guns/Projectile.h"

#include <algorithm>

#include "engine/core/Bytes.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/battle/BattleEvents.h"
#include "game/data/ProjectLayers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/pools/NetworkPools.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/player/Claims.h"
#include "game/player/PlayerTags.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/guns/Ballistics.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {
namespace {

// Flies out of a weapon and hurts whomever it hits, until it has touched the ground. Only the thrower's client decides
// who is hit.
class Projectile final : public BaseGameObject,
                         public NetCalls,
                         public NetState,
                         public NetPooled,
                         public CollisionEnter {
 public:
  using Needs = Beside<NetObject, Body>;

  void ListCalls(Calls& calls) override { calls.On<From::Controller, &Projectile::Throw>(); }

  void OnEnable() override {
    m_flight = {};
    Object().Find<Body>()->kinematic = true;  // so that it doesn't fall before it is thrown
  }

  void OnStep() override {
    if (m_flight.isThrown) BounceOffDome();
  }

  void OnCollisionEnter(Collider& other) override {
    const SceneObject& root = other.Object().Root();
    if (root.tag == PlayerTags::LOCAL_PLAYER || BounceOffDome()) return;
    if (!View().IsMine()) return Object().SetActive(false);  // other clients' copies vanish, and hurt nobody
    if (root.tag == PlayerTags::ENEMY) return Hurt(root);
    const int layer = other.Object().layer;
    if (m_flight.hitFloor || (layer != ProjectLayers::LEVEL_LAYER && layer != ProjectLayers::WATER_LAYER)) return;
    m_flight.hitFloor = true;
    NetworkPools::RecycleNetworkObject(View(), m_disposalTime);
  }

  // Tells players who come after the throw where the projectile is.
  void WriteState(ByteWriter& to) override { to.Put(Object().Position(), Object().Forward()); }
  void ReadState(ByteReader& from) override {
    const auto position = from.Get<Vec3>(), forward = from.Get<Vec3>();
    if (!from.Ok() || m_flight.isThrown) return;
    Object().SetPosition(position);
    Object().SetRotation(LookRotation(forward));
  }

  void GoOnAs(SceneObject& other) override {
    other.Find<Projectile>()->ThrowForAll(m_gun, Object().Position(), Object().Find<Body>()->Velocity());
  }

  struct Gun {
    WeaponSlotType slot = WeaponSlotType::Ability;
    int damage = 0;
  };
  void ThrowForAll(const Gun& from, Vec3 start, Vec3 velocity) {
    constexpr float LongestFlight = 20;  // seconds; a projectile that leaves the map never lands
    m_gun = from;
    View().Call<&Projectile::Throw>(To::All, start.x, start.y, start.z, velocity.x, velocity.y, velocity.z);
    NetworkPools::RecycleNetworkObject(View(), LongestFlight);
  }

  void Throw(float x, float y, float z, float velocityX, float velocityY, float velocityZ) {
    constexpr float Tumbles = 0.05f;
    constexpr float Reach = 10;  // metres from the thrower, who may have run on before this call arrives
    const Vec3 start(x, y, z), velocity(velocityX, velocityY, velocityZ);
    const Ref<IGamePlayerController> thrower = Thrower();
    if (thrower && !IsNear(*thrower, start, Reach)) return Object().SetActive(false);  // a cheat's throw isn't shown
    m_flight = {.start = start, .last = start, .isThrown = true};
    Object().SetPosition(start);
    Object().SetRotation(LookRotation(velocity));
    Body& body = *Object().Find<Body>();
    body.kinematic = false;
    body.SetVelocity(velocity);
    body.AddTurnImpulse(Object().Right() * Tumbles);
  }

  static void Fields(auto&& field) { field(Names<&Projectile::m_damage, &Projectile::m_disposalTime>); }

 private:
  NetObject& View() const { return *Object().Find<NetObject>(); }
  Ref<IGamePlayerController> Thrower() const { return PlayerOf(View().Owner()); }

  // Bounces off domes of opponents, but only from outside: what is fired inside of a dome gets out.
  bool BounceOffDome() {
    const Ref<IGamePlayerController> thrower = Thrower();
    const Vec3 now = Object().Position(), last = std::exchange(m_flight.last, now);
    if (!thrower) return false;
    const auto hits =
        Physics::CastAll({last, now - last}, glm::distance(last, now), Layers::GetLayerMasks({"Shootable", "Shield"}));
    const auto dome =
        std::ranges::find_if(hits, [&](const RayHit& hit) { return IsDomeOfOpponents(hit.Object().Root(), *thrower); });
    if (dome == hits.end()) return false;
    if (!View().IsMine()) {
      Object().SetActive(false);
      return true;
    }
    constexpr float Bounce = 0.1f;    // the share of its speed that the projectile keeps
    constexpr float Outside = 0.05f;  // metres from the dome
    Body& body = *Object().Find<Body>();
    m_flight.last = dome->point + dome->normal * Outside;
    Object().SetPosition(m_flight.last);
    body.SetVelocity(glm::reflect(body.Velocity(), dome->normal) * Bounce);
    Hurt(dome->Object().Root());
    return true;
  }

  void Hurt(const SceneObject& victim) {
    const Ref<NetObject> view = victim.Find<NetObject>();
    if (!view || m_flight.hitFloor) return;
    const int damage = m_damage > 0 ? m_damage : m_gun.damage;
    PhotonMessages::SendDamageMessage(*view, To::All, {.damage = damage, .from = m_flight.start, .slot = m_gun.slot});
    Broadcaster::Raise(DealDamageToSomebody{victim.Find<IGamePlayerController>()});
  }

  int m_damage = 0;          // 0: the damage of the gun with its upgrades
  float m_disposalTime = 0;  // seconds that it lies on the ground
  Gun m_gun;                 // the gun that has thrown it; only the thrower's client knows

  struct Flight {
    Vec3 start{0}, last{0};  // last: where it was before the latest step
    bool isThrown = false, hitFloor = false;
  } m_flight;
};

// Removes its object, a thrown thing, when a battle begins or ends.
class ProjectileLifeController final : public BaseGameObject {
 public:
  void OnCreate() override {
    Broadcaster::On<BattleStarted>() += {this, &ProjectileLifeController::Vanish};
    Broadcaster::On<BattleFinished>() += {this, &ProjectileLifeController::Vanish};
  }
  static void Fields(auto&& field) { field(Names<&ProjectileLifeController::m_PooledObject>); }

 private:
  void Vanish() {
    const Ref<NetObject> view = Object().Find<NetObject>();
    if (!view) return ObjectPool::Recycle(Object());  // destroys it if it is from no pool
    if (!m_PooledObject) return view->DestroyForAll();
    NetworkPools::RecycleNetworkObject(*view);
  }

  bool m_PooledObject = false;
};

const Registered<Projectile> projectile;
const Registered<ProjectileLifeController> life;

}  // namespace

void ThrowFrom(const IWeaponController& gun, std::string_view prefabName, Vec3 start, const Ray& look, float speed) {
  constexpr float Nearest = 0.05f, Farthest = 40, BeforeEyes = 0.4f;
  const auto hit = Physics::Cast(look, Farthest, WeaponController::ShootableLayers());
  const float distance = hit ? std::max(hit->distance, Nearest) : Farthest;
  // If the player stands close to a wall, the muzzle is inside the wall. Then the throw starts in front of the eyes.
  if (distance <= glm::distance(look.origin, start))
    start = look.origin + look.direction * std::min(BeforeEyes, distance / 2);
  const Vec3 way = look.origin + look.direction * distance - start;
  const float seconds = glm::length(way) / speed;
  const Vec3 velocity = way / seconds - Physics::Gravity() * seconds / 2.0f;
  const Ref<NetObject> thrown =
      NetworkPools::SpawnNetworkObject(prefabName, start, LookRotation(velocity), Room::Current().Me().actor);
  const Projectile::Gun from{gun.SlotType(), gun.EquippedWeaponData().ServerContainer.Damage()};
  if (thrown) thrown->Object().Find<Projectile>()->ThrowForAll(from, start, velocity);
}

}  // namespace game
