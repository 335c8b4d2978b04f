#include <algorithm>
#include <cmath>

#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/BattleEvents.h"
#include "game/data/weapons/MeleeWeaponContainer.h"
#include "game/data/weapons/WeaponControllerContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/IInputController.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerStateController.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/firstperson/CurveEvaluator.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"

namespace game {
namespace {

// Moves the weapon in the local player's hands: it lags behind the view, leans into a step, tilts in a fall, and comes
// with its sight to the eye when the player aims.
class UFPSCustomWeaponController final : public UFPSCustomCharacterBehaviour {
 public:
  void OnGrounded(float) override { m_fall.Restart(); }

  void OnCreate() override {
    UFPSCustomCharacterBehaviour::OnCreate();
    m_player = Object().FindInParents<IGamePlayerController>();
    m_defaultPosition = Object().LocalPosition();
    m_pivotPosition = m_rotationTransformOffset->LocalPosition();
    Broadcaster::On<Shooted>() += {this, &UFPSCustomWeaponController::OnShot};
  }

  void OnStart() override {
    if (m_player && Controller()) StartRoutine(Start());
  }

  void OnFrame() override {
    if (!m_initialized) return;
    UpdateAim();
    UpdateSway();
    Place();
  }

  static void Fields(auto&& field) {
    using T = UFPSCustomWeaponController;
    field(Names<&T::m_data, &T::m_aimPivot, &T::m_cameraToMatch, &T::m_rotationTransformOffset>);
  }

 private:
  struct Sway {  // degrees
    float horizontal = 0, vertical = 0, roll = 0;
    float lean = 0, leanYaw = 0;  // leaning into a step to the side
  };
  struct Offsets {
    Vec3 position{0}, pivot{0}, rotation{0};
  };

  Routine Start() {
    co_await until([this] {
      m_input = FindController<IInputController>();
      return m_input && Weapon();
    });
    co_await nextFrame();
    m_initialized = true;
    m_player->PlayerWeaponController()->SniperAimStateChanged +=
        By(this, [this](IWeaponController&, const SniperAimState& aim) {
          if (!aim.state && aim.force) ResetAiming();
        });
  }

  // The settings of the weapon, or the ones for all weapons.
  const UFPSWeaponControllerContainer& Data() const {
    const Ref<IWeaponController> weapon = Weapon();
    return weapon && weapon->Preset().ufpsContainer ? *weapon->Preset().ufpsContainer : *m_data;
  }

  Ref<IWeaponController> Weapon() const {
    const Ref<IPlayerWeaponController> weapons = m_player->PlayerWeaponController();
    return weapons ? weapons->CurrentWeapon() : nullptr;
  }

  bool IsAiming() const {
    const Ref<IWeaponController> weapon = Weapon();
    return weapon && weapon->IsActiveAim();
  }

  void UpdateAim() {
    const Ref<IWeaponController> weapon = Weapon();
    const bool isAiming = IsAiming();
    const UFPSWeaponControllerContainer& data = Data();
    const float share = (isAiming ? data.aimChangeSpeed : data.shootChangeSpeed) * Clock::FrameTime();
    m_shootWeight = Lerp(m_shootWeight, weapon && weapon->WasShoot() ? 1 : 0, share);
    m_aimWeight = Lerp(m_aimWeight, isAiming ? 1 : 0, share);

    if (isAiming) {
      m_proceduralAiming = true;
      m_aimTimeout = 0;
    } else if (m_proceduralAiming) {
      constexpr float Earlier = 0.13f;
      m_aimTimeout += Clock::FrameTime();
      const bool hasScope = weapon && weapon->Preset().isSpriteAim;
      m_proceduralAiming =
          hasScope && m_aimTimeout <= weapon->Preset().timeDestroyBlackAim + weapon->Preset().aimFovTime - Earlier;
    }
  }

  float FallTilt() {
    const UFPSWeaponControllerContainer& data = Data();
    const bool isFalling = Controller()->StatePlayerPhysical() == PlayerPhysicalState::Fall;
    m_fallingTime = isFalling ? m_fallingTime + Clock::FrameTime() : 0;
    if (m_fallingTime <= data.fallThreshold) return 0;
    const float tilt = std::clamp(5 * Controller()->Velocity().y, -data.fallAngleThreshold, data.fallAngleThreshold);
    const bool isFromPad = m_player->StateController()->CurrentState() == PlayerStateController::PlayerState::JumpPad;
    return isFromPad ? tilt * 0.2f : tilt;
  }

  void UpdateSway() {
    const UFPSWeaponControllerContainer& data = Data();
    const UFPSWeaponSettings& settings = IsAiming() ? data.aimSettimgs : data.defaultSettings;
    const float frame = Clock::FrameTime(), tilt = FallTilt();
    const Vec3 velocity = Controller()->LocalVelocity(), radius = settings.weaponRotationRadius;
    constexpr float TunedFrame = 1 / 60.0f;  // seconds; the sway is tuned for frames this long
    const Vec3 looking = m_input->GetViewRotation() * (TunedFrame / std::max(frame, 0.001f));
    m_lastLooking = Lerp(m_lastLooking, looking, data.lookingSmooth * frame);

    if (m_input->IsDragingRight()) {
      m_isReturning = false;
      m_returnTime = Clock::Now() + settings.weaponReturnDelay;
    } else if (!m_isReturning) {
      m_isReturning = Clock::Now() >= m_returnTime;
      return;
    }
    Sway wanted;
    if (!m_isReturning) {
      wanted.horizontal = 1.5f * tilt + radius.x * 0.5f * m_lastLooking.y;
      wanted.vertical = tilt - radius.y * m_lastLooking.x + 0.1f * velocity.z * data.forwardVelocityAffect;
    }
    wanted.roll = 0.25f * wanted.horizontal - radius.z * m_lastLooking.y;
    if (std::abs(velocity.x) > std::abs(velocity.z)) {
      wanted.lean = velocity.x * data.sideVelocityRollAffect;
      wanted.leanYaw = velocity.x * data.sideVelocityYawAffect;
    }

    const float step = (m_isReturning ? settings.weaponReturnSpeed : settings.weaponRotationSpeed) * frame;
    m_sway = {.horizontal = MoveTowardsAngle(m_sway.horizontal, wanted.horizontal, step),
              .vertical = MoveTowardsAngle(m_sway.vertical, wanted.vertical, step),
              .roll = MoveTowardsAngle(m_sway.roll, wanted.roll, step),
              .lean = MoveTowardsAngle(m_sway.lean, wanted.lean, 5 * step),
              .leanYaw = MoveTowardsAngle(m_sway.leanYaw, wanted.leanYaw, 5 * data.yawSmooth * frame)};
  }

  Offsets OffsetsOfWeapon() const {
    const SelectedWeaponsAndAbilities& equipped = m_player->PlayerInitializationData().Weapons;
    switch (m_player->PlayerWeaponController()->CurrentUseWeapon()) {
      case WeaponInternalType::Ability: {
        const auto preset = dynamic_cast<const WeaponActiveAbility*>(equipped.ActiveAbility.Preset().Get());
        return {.position = preset ? preset->offset : Vec3(0)};
      }
      case WeaponInternalType::Melee: {
        const auto preset = dynamic_cast<const MeleeWeaponContainer*>(equipped.MeleeWeapon.Preset().Get());
        return {.position = preset ? preset->offset : Vec3(0)};
      }
      default: break;
    }
    const Ref<IWeaponController> weapon = Weapon();
    if (!weapon) return {};
    const WeaponContainer& preset = weapon->Preset();
    return {.position = preset.offset, .pivot = preset.ufpsOffset, .rotation = preset.rotation * (1 - m_aimWeight)};
  }

  void Place() {
    const UFPSWeaponControllerContainer& data = Data();
    const Ref<IWeaponController> weapon = Weapon();
    const Vec3 fall{0,
                    m_fall.Update(data.fallImpactAimationCurve, data.fallImpactAnimationCurveMultipler,
                                  data.fallImpactAnimationTime),
                    0};
    const float amplitude = weapon ? weapon->Preset().proceduralShootingAmplitude : 0.01f;
    const float time = weapon ? weapon->Preset().proceduralShootingTime : 0.15f;
    const Vec3 kick{0, 0, -m_shot.Update(data.defaultProceduralShootCurve, amplitude, time)};

    const Offsets offsets = OffsetsOfWeapon();
    const Vec3 rotation =
        Vec3(m_sway.vertical, -m_sway.horizontal - m_sway.leanYaw, m_sway.roll - m_sway.lean) + offsets.rotation;
    Object().SetLocalRotation(FromEuler(rotation * (1 - m_shootWeight)));
    Object().SetLocalPosition(m_defaultPosition + offsets.position + fall - offsets.pivot);
    m_rotationTransformOffset->SetLocalRotation(FromEuler(rotation));
    m_rotationTransformOffset->SetLocalPosition(m_pivotPosition + offsets.pivot);
    if (weapon) BringSightToEye(kick + fall);
  }

  // The hands' animations bring the sight to the eye. This only corrects the last centimetres.
  void BringSightToEye(Vec3 kick) {
    constexpr float Rest = 0.03f;
    Vec3 position{0};
    if (m_proceduralAiming) {
      const Ref<SceneObject> sight = Weapon()->AimPivot();
      const Vec3 way = sight ? m_cameraToMatch->ToLocal(sight->Position()) : Vec3(0);
      position = kick + Weapon()->Preset().offsetFix;
      if (glm::length(way) < Rest) position += m_aimPivot->LocalPosition() - way;
    }
    const Quat turn = m_proceduralAiming ? FromEuler(Weapon()->Preset().angleFix) : Quat(1, 0, 0, 0);
    const float share = Clock::FrameTime() * Data().toAimSpeed;
    m_aimPivot->SetLocalPosition(Lerp(m_aimPivot->LocalPosition(), position, share));
    m_aimPivot->SetLocalRotation(Nlerp(m_aimPivot->LocalRotation(), turn, share));
  }

  void ResetAiming() {
    m_proceduralAiming = false;
    m_aimTimeout = 0;
    m_aimPivot->SetLocalPosition(Vec3(0));
    m_aimPivot->SetLocalRotation(Quat(1, 0, 0, 0));
  }

  void OnShot(const Shooted& shot) {
    if (IsActiveAndEnabled() && shot.weapon.IsActiveAim()) m_shot.Restart();
  }

  Ref<UFPSWeaponControllerContainer> m_data;
  Ref<SceneObject> m_aimPivot, m_cameraToMatch, m_rotationTransformOffset;

  Ref<IGamePlayerController> m_player;
  Ref<IInputController> m_input;
  bool m_initialized = false;
  Vec3 m_defaultPosition{0}, m_pivotPosition{0};

  CurveEvaluator m_fall, m_shot;
  Vec3 m_lastLooking{0};
  Sway m_sway;
  bool m_isReturning = false;  // the weapon returns to the middle
  double m_returnTime = 0;     // when this return begins
  float m_fallingTime = 0;
  float m_aimWeight = 0, m_shootWeight = 0;
  bool m_proceduralAiming = false;  // true while aiming, and then until the scope's picture has gone
  float m_aimTimeout = 0;
};

const Registered<UFPSCustomWeaponController> registered;

}  // namespace
}  // namespace game
