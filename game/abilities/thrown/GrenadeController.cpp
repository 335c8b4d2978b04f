#include "game/abilities/thrown/GrenadeController.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/abilities/BuffData.h"
#include "game/abilities/radar/RadarFX.h"
#include "game/abilities/thrown/ThrowingAbilityController.h"
#include "game/audio/SoundController.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/SerializableContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/input/cameras/CameraShake.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/VFXProvider.h"
#include "game/rendering/GraphicsManager.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {

// The pulsing strokes on a grenade.
struct GrenadeOutlineData : SerializableContainer {
  Curve m_ColorAnimation;      // strength over one pulse
  float m_AnimationSpeed = 0;  // pulses per second
  float m_StrokeScale = 0, m_StrokeScrollSpeed = 0, m_StrokeFrenel = 0;
  Color m_StrokeColor{1, 0, 0, 1};
  float m_StrokesNear = 10, m_StrokesFar = 20;

  static void Fields(auto&& field) {
    using T = GrenadeOutlineData;
    field(Names<&T::m_ColorAnimation, &T::m_AnimationSpeed, &T::m_StrokeScale, &T::m_StrokeScrollSpeed,
                &T::m_StrokeFrenel, &T::m_StrokeColor, &T::m_StrokesNear, &T::m_StrokesFar>);
  }
};

Event<const GrenadeController&>& GrenadeController::GrenadeCreated() {
  static Global<Event<const GrenadeController&>> created;
  return *created;
}

void GrenadeController::OnThrown() { GrenadeCreated().Raise(*this); }

std::string_view GrenadeController::ExplodesAt() const { return PlayerTags::ENEMY; }

void GrenadeController::OnLocalCollision(Collider& other) {
  if (other.Object().Root().tag == ExplodesAt()) return Explode();
  Bounce();
}

// The first bounce starts the fuse. Only the thrower's client lets the grenade explode; others just hear the fuse.
void GrenadeController::Bounce() {
  const auto sounds = Object().Find<SoundController>();
  if (m_explosionTime == 0) {
    m_explosionTime = Clock::Now() + Preset().timeExplode;
    sounds->MakeSound("Detonate");
  }
  sounds->MakeSound("Collision");
}

void GrenadeController::OnFrame() {
  if (!IsLocal() || Destroyed()) return;
  if (m_explosionTime > 0 && Clock::Now() > m_explosionTime) return Explode();
  Material& material = *meshGrenade->FirstMaterial();
  Pulse(material);
  ShowThroughWalls(material);
}

void GrenadeController::Explode() {
  if (Destroyed()) return;
  const auto hub = FindController<IBattleSceneController>();
  bool hasHurt = false;
  for (const Ref<PlayerModel>& player : hub->AllPlayerModels()) {
    if (!player || !player->PlayerTransform || !player->Controller) continue;
    const Vec3 there = player->PlayerTransform->Position();
    const float distance = glm::distance(there, Object().Position());
    const bool isReached = distance <= Preset().maxRadius && (Preset().throughTheWalls || HasClearWay(there));
    hasHurt |= isReached && Affect(*player, distance);
  }
  if (hasHurt) Broadcaster::Raise(DealDamageToSomebody{nullptr});
  Destroy(true);
}

// Whether nothing between the grenade and `to` would stop a shot, apart from people.
bool GrenadeController::HasClearWay(Vec3 to) const {
  const Vec3 way = to - Object().Position();
  const auto hits = Physics::CastAll({Object().Position(), way}, glm::length(way), WeaponController::ShootableLayers());
  return std::ranges::all_of(hits, [](const RayHit& hit) {
    constexpr std::string_view people[] = {PlayerTags::FRIEND, PlayerTags::ENEMY, PlayerTags::LOCAL_PLAYER,
                                           PlayerTags::DEAD};
    return std::ranges::find(people, hit.Object().Root().tag) != std::end(people);
  });
}

// Hurts the player: fully within the radius, less up to maxRadius.
bool GrenadeController::Affect(const PlayerModel& player, float distance) {
  const std::string& tag = player.PlayerTransform->tag;
  const bool isOneself = tag == PlayerTags::LOCAL_PLAYER;  // hurting oneself charges no ability and counts as no hit
  const bool isHurt = tag == PlayerTags::ENEMY || isOneself || (frendlyFire && tag == PlayerTags::FRIEND);
  if (!isHurt) return false;
  const GrenadeAbilityContainer& numbers = Preset();
  const int whole = ToInt(numbers.damageMod * float(player.Controller->Health().maxHp));
  const float left = 1 - InverseLerp(numbers.radius, numbers.maxRadius, distance);
  PhotonMessages::SendDamageMessage(*player.PhotonView, To::All,
                                    {.damage = ToInt(left * float(whole)),
                                     .from = Object().Position(),
                                     .slot = WeaponSlotType::Ability,
                                     .silent = isOneself});
  return !isOneself;
}

std::span<const std::string_view> GrenadeController::ExplosionSounds() const {
  static constexpr std::string_view sounds[] = {"Explosion"};
  return sounds;
}

void GrenadeController::OnDestroyed() {
  constexpr float visibleSeconds = 3;
  SceneObject& explosion = ObjectPool::Spawn(*particles, {.position = Object().Position()});
  VFXProvider& effect = *explosion.Find<VFXProvider>();
  effect.SetMinDistance(Preset().radius * effectDistanceRadiusPercent);
  effect.Play();
  ObjectPool::Recycle(explosion, visibleSeconds);
  CameraShake::ShakeAt(Object().Position());
  for (const std::string_view sound : ExplosionSounds()) Object().Find<SoundController>()->LeaveSound(sound, explosion);
  ShowReach();
  GraphicsManager::Glare(Object().Position(), Preset().maxRadius);
}

void GrenadeController::Pulse(Material& material) {
  static const ShaderName color = "_StrokesColor", nearPlane = "_StrokesNearPlane", farPlane = "_StrokesFarPlane",
                          params = "_StrokesParams";
  const GrenadeOutlineData& look = *outlineData;
  m_animationTime = std::fmod(m_animationTime + look.m_AnimationSpeed * Clock::FrameTime(), 1.0f);
  const float strength = look.m_ColorAnimation.At(m_animationTime);
  const Color& stroke = look.m_StrokeColor;
  material.SetKeyword("_STROKES_ON", true);
  material.Set(color, Vec4(stroke.r, stroke.g, stroke.b, stroke.a) * strength);
  material.Set(nearPlane, strength * look.m_StrokesNear);
  material.Set(farPlane, look.m_StrokesFar);
  material.Set(params, Vec4(look.m_StrokeScale, look.m_StrokeScrollSpeed, look.m_StrokeFrenel, 0.375f));
}

// Warns the thrower: its grenade shows through walls while it is too near and in the middle of the view.
void GrenadeController::ShowThroughWalls(Material& material) const {
  static const ShaderName color = "_ThroughWallsColor";
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec3 way = Object().Position() - camera->Object().Position();
  const bool isShown = Preset().isShowing && glm::length(way) < Preset().minDistance &&
                       Angle(camera->Object().Forward(), way) < Preset().minAngle;
  material.Set(color, Preset().color);
  material.SetKeyword("_SHOWTHROUGHWALLS_ON", isShown);
}

namespace {

// Heals the thrower and its friends, and hurts nobody.
class HealingGrenadeController final : public GrenadeController {
 public:
  static void Fields(auto&& field) {
    GrenadeController::Fields(field);
    field(Names<&HealingGrenadeController::m_sphere, &HealingGrenadeController::m_sphereColor>);
  }

 private:
  std::string_view ExplodesAt() const override { return PlayerTags::FRIEND; }
  std::span<const std::string_view> ExplosionSounds() const override {
    static constexpr std::string_view sounds[] = {"Blast", "Impact"};
    return sounds;
  }
  void ShowReach() const override { RadarFX::Show(*m_sphere, Object().Position(), Preset().maxRadius, m_sphereColor); }
  bool Affect(const PlayerModel& player, float) override {
    const std::string& tag = player.PlayerTransform->tag;
    if (tag != PlayerTags::FRIEND && tag != PlayerTags::LOCAL_PLAYER) return false;
    const auto& numbers = dynamic_cast<const HealingGrenadeAbilityContainer&>(Preset());
    PhotonMessages::SendHealMessage(*player.PhotonView, To::All,
                                    ToInt(numbers.healthMod * float(player.Controller->Health().maxHp)), 0);
    const BuffData buff{
        .TimeActive = numbers.timeActive, .TickTime = numbers.timeTick, .HealingTickMod = numbers.healthModPerTick};
    PhotonMessages::SendAddBuffMessage(*player.PhotonView, To::All, BuffType::Healing, buff.Serialize());
    return false;
  }

  Ref<SceneObject> m_sphere;
  Color m_sphereColor;
};

struct GrenadeAbilityController final : ThrowingAbilityController {};
struct HealingGrenadeAbilityController final : ThrowingAbilityController {};

const Registered<GrenadeOutlineData> outline;
const Registered<GrenadeController> grenade;
const Registered<HealingGrenadeController> healingGrenade;
const Registered<GrenadeAbilityController> ability;
const Registered<HealingGrenadeAbilityController> healingAbility;

}  // namespace
}  // namespace game
