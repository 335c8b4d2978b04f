#include "game/weapons/guns/BulletWeaponController.h"

#include <algorithm>

#include "engine/net/NetObject.h"
#include "engine/physics/Collider.h"
#include "game/battle/BattleEvents.h"
#include "game/data/settings/Vibration.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/PlayerTags.h"
#include "game/rendering/IDecalsController.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/PlayerWeaponController.h"
#include "game/weapons/guns/Ballistics.h"
#include "game/weapons/guns/TracerController.h"

namespace game {
namespace {

constexpr float Range = 1000;
constexpr float MarkDistance = 0.01f;  // metres from the surface

bool IsOneOf(std::string_view tag, std::initializer_list<std::string_view> tags) {
  return std::ranges::count(tags, tag) > 0;
}

}  // namespace

std::optional<RayWeaponController::InfoDamage> RayWeaponController::ProcessRay(const Ray& ray) {
  const std::optional<RayHit> hit = Physics::Cast(ray, Range, ShootableLayers());
  if (!hit) {
    CreateTracer({.point = TracerPoint() + ray.direction * Range});
    return std::nullopt;
  }
  SceneObject& root = hit->Object().Root();
  Broadcaster::Raise(root, Hited{Object().Forward(), Preset().forces});
  const std::string_view tag = root.tag;
  if (IsOneOf(tag, {PlayerTags::ENEMY, PlayerTags::ENEMY_SHIELD})) return HitEnemy(*hit);
  if (!IsOneOf(tag, {PlayerTags::LOCAL_PLAYER, PlayerTags::FRIEND, PlayerTags::DEAD})) {
    const bool isWater = hit->Object().tag == "Water";  // the ground below it
    ShowHit(*hit, isWater ? WeaponDecalType::Water : WeaponDecalType::Default);
  }
  return std::nullopt;
}

std::optional<RayWeaponController::InfoDamage> RayWeaponController::HitEnemy(const RayHit& hit) {
  SceneObject& victim = hit.Object().Root();
  const auto player = victim.Find<IGamePlayerController>();  // null: a thing, like a dome or a mine
  const int damage = GetDamage(player, hit.point);
  if (damage <= 0) return std::nullopt;
  OnEnemyHit();
  const bool isHead = player && dynamic_cast<SphereCollider*>(hit.collider.Get()) != nullptr;
  ShowHit(hit, WeaponDecalType::Enemy, isHead);
  return InfoDamage{.damage = isHead ? HeadDamage(damage, Numbers()) : damage,
                    .view = victim.Find<NetObject>(),
                    .isCritical = isHead};
}

void RayWeaponController::ShowHit(const RayHit& hit, WeaponDecalType decal, bool isHead) {
  SceneObject& root = hit.Object().Root();
  CreateTracer({hit.point, hit.normal, root.Find<NetObject>(), decal, isHead});
  Owner().SendShootInfo({.decalsController = root.FindInChildren<IDecalsController>(),
                         .position = hit.point + hit.normal * MarkDistance,
                         .direction = hit.normal,
                         .hitTransform = hit.Object(),
                         .decalType = isHead ? WeaponDecalType::EnemyCritical : decal,
                         .weapon = Preset().presetId,
                         .isEnemy = decal == WeaponDecalType::Enemy});
}

void RayWeaponController::CreateTracer(const TracerEnd& end) {
  TracerController::Show(Preset().tracerPrefab, {.From = TracerPoint(), .To = end.point});
  if (!Preset().isShowTracer) return;
  // A hit on a player is told relative to the player, whom other clients see in a slightly different place.
  const bool isPlayer = end.target && end.target->Object().Find<IGamePlayerController>();
  const Vec3 point = isPlayer ? end.point - end.target->Object().Position() : end.point;
  Player().View()->Call<&PlayerWeaponController::OnShowTracer>(To::Others, point.x, point.y, point.z, end.normal.x,
                                                               end.normal.y, end.normal.z, end.decal, end.isHeadShot,
                                                               end.target ? end.target->netId : 0);
}

void RayWeaponController::SendDamage(const InfoDamage& info) const {
  if (!info.view) return;
  PhotonMessages::SendDamageMessage(
      *info.view, To::All,
      {.damage = info.damage, .from = Object().Position(), .slot = SlotType(), .isCritical = info.isCritical});
}

void RayWeaponController::ShootVibrate(bool hasHurt) const {
  if (!Player().IsCurrentPlayer()) return;
  const bool isAlmostEmpty = m_magazine.clip < Preset().lowAmmoVibrationAmmoCount;
  Vibration::Vibrate(isAlmostEmpty ? 40 : hasHurt ? 20 : 10);
}

bool BulletWeaponController::Shoot(const Ray& look) {
  if (!ShootEmulated()) return false;
  const std::optional<InfoDamage> hit = ProcessRay(GetRayShoot(look));
  if (hit) SendDamage(*hit);
  ShootVibrate(hit.has_value());
  return hit.has_value();
}

bool BuckshotWeaponController::Shoot(const Ray& look) {
  if (!ShootEmulated()) return false;
  std::vector<InfoDamage> victims;
  for (int i = 0; i < Numbers().NumBulletsPerShoot(); ++i) {
    const std::optional<InfoDamage> hit = ProcessRay(Scattered(look, Owner().TotalSpread()));
    if (!hit) continue;
    const auto known = std::ranges::find(victims, hit->view, &InfoDamage::view);
    if (known == victims.end()) {
      victims.push_back(*hit);
    } else {
      known->damage += hit->damage;
      known->isCritical |= hit->isCritical;
    }
  }
  for (const InfoDamage& victim : victims) SendDamage(victim);
  ShootVibrate(!victims.empty());
  return !victims.empty();
}

static const Registered<BulletWeaponController> bullets;
static const Registered<BuckshotWeaponController> buckshot;

}  // namespace game
