#pragma once
#include <string_view>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct BattleFinished;
struct CombosMade;
struct DamageDealt;
struct IGamePlayerController;
struct IPlayerWeaponController;
struct IStuffManager;
struct IWeaponController;

// What a battle tells the local player's ears, wherever it happens.
class BattleSounds final : public BaseGameObject {
 public:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  void ListenToPlayer(Ref<IGamePlayerController> player);
  void ListenToWeapons(Ref<IPlayerWeaponController> weapons);
  void ListenToStuff(Ref<IStuffManager> stuff);
  void OnHit(const DamageDealt& hit);
  void OnCombo(const CombosMade& made);
  void OnFinished(const BattleFinished& battle);
  void OnAmmoChanged(IWeaponController& weapon);
  void OnSecond();

  int m_lastAmmo = 0;  // in the clip
  int m_carried = 0, m_heardOf = 0;  // what the player collects
  double m_nextPickup = 0;
};

}  // namespace game
