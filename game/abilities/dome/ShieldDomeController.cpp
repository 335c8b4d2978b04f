#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/assets/Asset.h"
#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/render/Renderer.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/audio/SoundController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/widgets/Icons.h"
#include "game/player/Claims.h"
#include "game/player/PlayerTags.h"
#include "game/player/life/HitLimits.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/decals/SceneDecalController.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// How a dome appears, disappears and answers shots. Curves run over seconds, each until its last key.
struct ShieldDomeAbilityEffectContainer : Asset {
  ColorsMap _colorsMap;
  Curve _appearPushCurve, _AddedIntensityCurve;
  Curve _disappearPushCurve, _disappearClipCurve, _disappearHitRadiusCurve, _disappearHitPushCurve;
  Curve _damageHitPushCurve, _damageHitColorCurve;

  static void Fields(auto&& field) {
    using T = ShieldDomeAbilityEffectContainer;
    field(Names<&T::_colorsMap, &T::_appearPushCurve, &T::_AddedIntensityCurve, &T::_disappearPushCurve,
                &T::_disappearClipCurve, &T::_disappearHitRadiusCurve, &T::_disappearHitPushCurve,
                &T::_damageHitPushCurve, &T::_damageHitColorCurve>);
  }
};

const ShaderName ColorName = "_Color", ColorBack = "_ColorBack", Push = "_Push", Clip = "_Clip",
                 HitPosition = "_HitPosition", HitPush = "_HitPush", HitColor = "_HitColor", HitRadius = "_HitRadius";

struct ShieldDomeSettings {
  float radius = 1, hitPoints = 1, lifetime = 1;  // radius: metres; lifetime: seconds
  bool blockForEveryone = false;                  // true: blocks its own side's shots, too
};

// Keeps out the shots of its owner's opponents, until its time is over or it is shot to pieces. The owner's client
// decides when it ends.
class ShieldDomeController final : public BaseGameObject, public NetCreated, public NetState, public IDamageReceiver {
 public:
  static Ref<ShieldDomeController> Create(std::string_view prefabName, Vec3 at, const ShieldDomeSettings& settings) {
    const Ref<SceneObject> dome =
        NetObject::Create(prefabName, at, Quat(1, 0, 0, 0),
                          {settings.radius, settings.hitPoints, settings.lifetime, settings.blockForEveryone});
    return dome ? dome->Find<ShieldDomeController>() : nullptr;
  }

  // Works only on the owner's client.
  void Remove() { Object().Find<NetObject>()->DestroyForAll(); }

  void OnNetCreated(const NetValues& settings) override {
    const auto number = [&](std::size_t i) {
      const auto* value = i < settings.size() ? std::get_if<float>(&settings[i]) : nullptr;
      return value ? std::max(*value, 0.0f) : 1;
    };
    const auto* blocksAll = settings.size() > 3 ? std::get_if<bool>(&settings[3]) : nullptr;
    m_settings = {number(0), number(1), number(2), blocksAll && *blocksAll};
    const auto preset =
        TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByType(ActiveAbilityType::ShieldDome);
    if (const auto* usual = dynamic_cast<const ShieldDomeAbilityContainer*>(preset.Get())) {
      if (usual->radius > 0) m_settings.radius = std::min(m_settings.radius, usual->radius);
      if (usual->lifetime > 0) m_settings.lifetime = std::min(m_settings.lifetime, usual->lifetime);
      m_settings.blockForEveryone &= usual->blockForEveryone;
    }
    m_currentHitPoints = m_settings.hitPoints;
    m_currentLifetime = m_settings.lifetime;
    Object().SetLocalScale(Vec3(m_settings.radius));

    TakeSide();
    ControllersManager::Instance().GetControllerOrWait<IPlayerWeaponController>(
        By(this, [this](Ref<IPlayerWeaponController> weapons) {
          weapons->GettedShootInfo += {this, &ShieldDomeController::OnShot};
        }));
    StartRoutine(Live());
  }

  void AddDamageFrom(const DamageMessage& hit) override {
    if (!Object().Find<NetObject>()->IsMine()) return;
    const Ref<IGamePlayerController> dealer = PlayerOf(hit.sender);
    const int damage = dealer ? HitLimits::DamageOf(hit, *dealer) : hit.damage;
    SetHitPoints(m_currentHitPoints - static_cast<float>(damage));
    if (m_currentHitPoints == 0) Remove();
  }

  void WriteState(ByteWriter& to) override { to.Put(m_currentHitPoints, m_currentLifetime); }

  void ReadState(ByteReader& from) override {
    const auto hitPoints = from.Get<float>(), lifetime = from.Get<float>();
    if (!from.Ok()) return;
    m_currentLifetime = std::min(m_currentLifetime, lifetime);
    if (hitPoints != m_currentHitPoints) SetHitPoints(hitPoints);
  }

  void OnFrame() override {
    m_currentLifetime = std::max(0.0f, m_currentLifetime - Clock::FrameTime());
    if (m_currentLifetime > 0) return;
    Remove();
    Object().SetActive(false);  // hides the dome here even if the owner's client has vanished and can't remove it
  }

  static void Fields(auto&& field) {
    field(Names<&ShieldDomeController::m_stopCurrentHit>);
    field("shieldDomeEffectPreset", &ShieldDomeController::m_preset);
  }

 private:
  Ref<IGamePlayerController> OwnerPlayer() const { return PlayerOf(Object().Find<NetObject>()->Owner()); }

  // A dome whose owner has left counts as an opponent's.
  bool IsBlocking() const {
    if (m_settings.blockForEveryone || Object().Find<NetObject>()->IsMine()) return m_settings.blockForEveryone;
    const Ref<IGamePlayerController> owner = OwnerPlayer();
    return !owner || owner->IsEnemy();
  }

  void TakeSide() {
    const bool isBlocking = IsBlocking();
    Object().layer = Layers::Index(isBlocking ? "Shootable" : "Shield");
    Object().tag = isBlocking ? PlayerTags::ENEMY_SHIELD : PlayerTags::FRIEND;
    if (const auto decals = Object().Find<SceneDecalController>())
      decals->changeDecalType(isBlocking ? WeaponDecalType::Stronghold : WeaponDecalType::StrongholdEnemy);
    Look().Set(ColorName, m_preset->_colorsMap[isBlocking ? "EnemyMain" : "FriendMain"]);
    Look().Set(ColorBack, m_preset->_colorsMap[isBlocking ? "EnemyBack" : "FriendBack"]);
  }

  Routine Live() {
    MakeSound("Activate");
    co_await Appear();
    MakeSound("Work");
    const auto isEnding = [this] { return m_currentLifetime <= m_preset->_disappearPushCurve.Length(); };
    // A client that has just come doesn't know the owner yet.
    co_await until([=, this] { return OwnerPlayer() || isEnding(); });
    TakeSide();
    co_await until(isEnding);
    if (const auto sounds = Object().Find<SoundController>()) sounds->StopAllSounds();
    MakeSound("Stop");
    co_await Disappear();
  }

  Routine Appear() {
    const Vec4 color = Look().Get<Vec4>(ColorName);
    for (float t = 0, end = m_preset->_appearPushCurve.Length(); t < end;) {
      t += Clock::FrameTime();
      Look().Set(Push, m_preset->_appearPushCurve.At(t));
      Look().Set(ColorName, color + Vec4(m_preset->_AddedIntensityCurve.At(t)));
      co_await nextFrame();
    }
  }

  Routine Disappear() {
    const float clip = Look().Get<float>(Clip);
    Look().Set(HitPosition, Vec4(0, 1, 0, 1));
    for (float t = 0, end = m_preset->_disappearPushCurve.Length(); t < end;) {
      t += Clock::FrameTime();
      Look().Set(Push, m_preset->_disappearPushCurve.At(t));
      Look().Set(Clip, std::max(clip, m_preset->_disappearClipCurve.At(t)));
      Look().Set(HitRadius, m_preset->_disappearHitRadiusCurve.At(t));
      Look().Set(HitPush, m_preset->_disappearHitPushCurve.At(t));
      co_await nextFrame();
    }
  }

  // Called for shots of the local player.
  void OnShot(const ShootInfo& shot) {
    if (m_stopCurrentHit) m_hit.Stop();
    if (shot.hitTransform != Ref(Object()) || m_hit.IsRunning()) return;
    const auto weapons = FindController<IPlayerWeaponController>();
    const Ref<IWeaponController> weapon = weapons ? weapons->CurrentWeapon() : nullptr;
    const Vec3 muzzle = weapon ? weapon->TracerPoint() : shot.position;
    Look().Set(HitPosition, Vec4(Object().ToLocal(shot.position), 0));
    m_hit = StartRoutine(Ripple(glm::distance(muzzle, Object().Position()) > m_settings.radius));
  }

  Routine Ripple(bool fromOutside) {
    const Color main = m_preset->_colorsMap["EnemyMain"], hit = m_preset->_colorsMap["EnemyHit"];
    for (float t = 0, end = m_preset->_damageHitPushCurve.Length(); t < end;) {
      t += Clock::FrameTime();
      Look().Set(HitPush, m_preset->_damageHitPushCurve.At(t) * (fromOutside ? -1 : 1));
      Look().Set(HitColor, Lerp(main, hit, m_preset->_damageHitColorCurve.At(t)));
      co_await nextFrame();
    }
  }

  void SetHitPoints(float hitPoints) {
    m_currentHitPoints = std::clamp(hitPoints, 0.0f, m_settings.hitPoints);
    Look().Set(Clip, 1 - m_currentHitPoints / std::max(m_settings.hitPoints, 1.0f));
  }

  void MakeSound(std::string_view type) const {
    if (const auto sounds = Object().Find<SoundController>()) sounds->MakeSound(type);
  }

  Material& Look() const { return *Object().Find<Renderer>()->FirstMaterial(); }

  Ref<ShieldDomeAbilityEffectContainer> m_preset;
  bool m_stopCurrentHit = true;  // true: the ripple of a hit ends at the next shot
  ShieldDomeSettings m_settings;
  float m_currentHitPoints = 0, m_currentLifetime = 0;
  RoutineHandle m_hit;
};

// Places a dome where the player stands. Each player has only one dome at a time.
class ShieldDomeAbilityController final : public ActiveAbilityController {
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply()) return false;
    const auto& preset = PresetAs<ShieldDomeAbilityContainer>();
    Object().SetActive(true);
    if (m_currentShieldController) m_currentShieldController->Remove();
    m_currentShieldController =
        ShieldDomeController::Create(preset.shieldPrefabName, Object().Position(),
                                     {.radius = preset.radius,
                                      .hitPoints = preset.hitPointsMod * static_cast<float>(Owner().Health().maxHp),
                                      .lifetime = preset.lifetime,
                                      .blockForEveryone = preset.blockForEveryone});
    if (!m_currentShieldController) {
      CinderLog::LogError("Unable to create ShieldDomeController");
      Object().SetActive(false);
      return false;
    }
    MakeSound("Use");
    if (const auto animations = Owner().AnimationSyncController())
      animations->SetAnimatorController(preset.animatorController);
    return true;
  }

  bool IsOut() const override { return Object().IsSetActive(); }

  void OnUpdate() override {
    ActiveAbilityController::OnUpdate();
    if (!Object().IsActive() || Object().Find<Animator>()->State().time <= 0.99f) return;
    Object().SetActive(false);
    EndApplyHandler();
  }

  Ref<ShieldDomeController> m_currentShieldController;
};

const Registered<ShieldDomeController> registered;
const Registered<ShieldDomeAbilityController> ability;
const Registered<ShieldDomeAbilityEffectContainer> container;

}  // namespace
}  // namespace game
