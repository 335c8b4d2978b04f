#pragma once
#include <string>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerStateController.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/watch/Me.h"

namespace game {

// For tests: who plays by keys and mouse walks, aims and fires as long as he wishes, and no longer.
class FingersWatch {
 public:
  std::vector<std::string> Faults() {
    const Input& input = Input::Current();
    const Ref<IGamePlayerController> me = LivingMe();
    const bool plays = me && input.cursorLocked && input.Touches().empty() && !me->IsStunned() &&
                       FindController<IBattleModeController>()->IsBattleInProgress();
    const Ref<IPlayerWeaponController> weapons = plays ? me->PlayerWeaponController() : nullptr;
    const Ref<IWeaponController> gun =
        weapons && weapons->CurrentUseWeapon() == WeaponInternalType::Main ? weapons->CurrentWeapon() : nullptr;
    Count(gun);
    if (!gun) return {};

    std::vector<std::string> faults;
    const bool canFire = gun->CurrentClipAmmo() > 0 && !gun->IsReloading() && !gun->Preset().isDistanceBlockOn &&
                         gun->Preset().shots == ShootingMode::Automatic;
    const double pause = 2 * gun->EquippedWeaponData().ServerContainer.HitSpeed();
    if (input.Held(MouseButton::Left) && canFire && Clock::Now() > m_shot + pause)
      faults.push_back("one pulls the trigger, and nothing happens");
    if (m_shot > m_released + 0.5) faults.push_back("one's gun fires by itself");
    if (gun->IsActiveAim() && !input.Held(MouseButton::Right)) faults.push_back("one goes on aiming");
    const bool isOnFeet = me->StateController()->CurrentState() == PlayerStateController::PlayerState::Idle;
    const Vec3 way = me->PlayerMoveController()->MoveDirection();
    if (isOnFeet && input.Held(KeyCode{'w'}) && !input.Held(KeyCode{'s'}) && Vec2(way.x, way.z) == Vec2(0))
      faults.push_back("one's feet don't go where one wishes");
    return faults;
  }

 private:
  void Count(const Ref<IWeaponController>& gun) {
    if (Input::Current().Held(MouseButton::Left)) m_released = Clock::Now();
    const int rounds = gun ? gun->CurrentClipAmmo() : 0;
    if (std::exchange(m_gun, gun) == gun && rounds < m_rounds) m_shot = Clock::Now();
    m_rounds = rounds;
  }

  Ref<IWeaponController> m_gun;
  int m_rounds = 0;
  double m_shot = 0, m_released = 0;
};

}  // namespace game
