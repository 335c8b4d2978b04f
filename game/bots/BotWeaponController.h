#pragma once
#include "game/player/PlayerComponent.h"

namespace game {

class BotController;
struct IGamePlayerController;
struct IPlayerWeaponController;
struct IWeaponController;

// Finds a bot's enemies and fires at them, on the master. Whether a shot hits is left to chance.
class BotWeaponController final : public PlayerComponent {
 public:
  bool FindEnemy();                                  // looks around in every third frame
  void TakeEnemy(Ref<IGamePlayerController> enemy);  // makes `enemy` the bot's enemy, unless it has another
  Ref<IGamePlayerController> Enemy() const;          // null: the bot has no living enemy
  void Attack();                                     // fires at its enemy in this frame
  bool IsReloading() const;
  float EffectiveDistance() const;  // metres within which its gun works well
  void Rest();                      // forgets its enemy and stops firing

  Routine InitializationImpl() override;

 private:
  bool Sees(const IGamePlayerController& other) const;
  Ref<IGamePlayerController> LookAround() const;
  Ref<IWeaponController> Gun() const;  // null until the bot has got it
  void SetEnemy(Ref<IGamePlayerController> enemy);

  Ref<BotController> m_bot;
  Ref<IPlayerWeaponController> m_weapons;
  Ref<IGamePlayerController> m_enemy;
};

}  // namespace game
