#pragma once
#include "game/player/PlayerComponent.h"

namespace game {

class BotController;
struct IGamePlayerController;
struct IPlayerWeaponController;
struct IWeaponController;

// A bot's eyes and trigger, on the master. Whether a shot hits is left to chance.
class BotWeaponController final : public PlayerComponent {
 public:
  bool FindEnemy();                                  // looks on every third frame
  void TakeEnemy(Ref<IGamePlayerController> enemy);  // unless it fights somebody
  Ref<IGamePlayerController> Enemy() const;          // alive
  void Attack();                                     // its enemy, in this frame
  bool IsReloading() const;
  float EffectiveDistance() const;  // metres from which its gun hurts most
  void Rest();                      // forgets it

  Routine InitializationImpl() override;

 private:
  bool Sees(const IGamePlayerController& other) const;
  Ref<IGamePlayerController> LookAround() const;
  Ref<IWeaponController> Gun() const;  // none until it is there
  void SetEnemy(Ref<IGamePlayerController> enemy);

  Ref<BotController> m_bot;
  Ref<IPlayerWeaponController> m_weapons;
  Ref<IGamePlayerController> m_enemy;
};

}  // namespace game
