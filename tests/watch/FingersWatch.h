#pragma once
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerStateController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: who plays by keys and mouse walks, aims and fires as long as they wish, and no longer.
class FingersWatch final : public Watch {
  void Look() override {
    const Input& input = Input::Current();
    const Ref<IGamePlayerController> me = LivingMe();
    const bool plays = me && input.cursorLocked && !me->IsStunned() && IsBattleRunning();
    const Ref<IPlayerWeaponController> weapons = plays ? me->PlayerWeaponController() : nullptr;
    const Ref<IWeaponController> gun =
        weapons && weapons->CurrentUseWeapon() == WeaponInternalType::Main ? weapons->CurrentWeapon() : nullptr;
    const bool isOther = m_gun != gun;
    Count(gun);
    if (!gun || isOther) return;  // patience begins anew with each gun: a change of guns takes half a second
    WatchTrigger(*gun);
    WatchAim(*me, *gun);
    WatchFeet(*me);
  }

  void WatchTrigger(const IWeaponController& gun) {
    const bool canFire =
        gun.CurrentClipAmmo() > 0 && !gun.IsReloading() && gun.Preset().shots == ShootingMode::Automatic;
    const double pause = 2 * gun.EquippedWeaponData().ServerContainer.HitSpeed();
    if (m_pulls && canFire && Clock::Now() > m_shot + pause)
      Tell(Patience, "one pulls the trigger, and nothing happens");
    const bool firesAlone = TheGame::ioc().getClass<IClientSettings>()->Controls().AutoShoot;
    if (m_shot > m_released + 0.5 && !firesAlone) Tell(Patience, "one's gun fires by itself");
  }

  void WatchAim(const IGamePlayerController& me, const IWeaponController& gun) {
    const bool isHeld = Input::Current().Held(MouseButton::Right);
    if (gun.IsActiveAim() && !m_aimsByFinger && !isHeld) Tell(Patience, "one goes on aiming");
    const bool canAim = gun.Preset().isAimAvailable && gun.CurrentClipAmmo() > 0 && !gun.IsReloading() &&
                        !me.CameraInfo()->healingObject->IsActive();
    if (isHeld && canAim && !gun.IsActiveAim()) Tell(Patience, "one wishes to aim, and nothing happens");
  }

  void WatchFeet(const IGamePlayerController& me) {
    const Input& input = Input::Current();
    const bool isOnFeet = me.StateController()->CurrentState() == PlayerStateController::PlayerState::Idle;
    const Vec3 way = me.PlayerMoveController()->MoveDirection();
    if (isOnFeet && input.Held(KeyCode{'w'}) && !input.Held(KeyCode{'s'}) && Vec2(way.x, way.z) == Vec2(0))
      Tell(Patience, "one's feet don't go where one wishes");
  }

  void Count(const Ref<IWeaponController>& gun) {
    const Input& input = Input::Current();
    const bool touches = !input.Touches().empty();
    // A tap aims until the next tap, even across a reload.
    m_aimsByFinger = touches || (m_aimsByFinger && (!gun || gun->IsActiveAim() || gun->IsReloading()));
    m_pulls = gun && input.Held(MouseButton::Left) && (m_pulls || input.WentDown(MouseButton::Left));
    if (input.Held(MouseButton::Left) || touches) m_released = Clock::Now();
    const int rounds = gun ? gun->CurrentClipAmmo() : 0;
    if (std::exchange(m_gun, gun) == gun && rounds < m_rounds) m_shot = Clock::Now();
    m_rounds = rounds;
  }

  static constexpr double Patience = 1;  // seconds
  Ref<IWeaponController> m_gun;
  int m_rounds = 0;
  double m_shot = 0, m_released = 0;
  bool m_pulls = false, m_aimsByFinger = false;
};

}  // namespace game
