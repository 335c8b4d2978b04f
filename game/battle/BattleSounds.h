#pragma once
#include <string_view>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/events/EventParams.h"

namespace game {

struct IGamePlayerController;
struct IPlayerWeaponController;
struct IStuffManager;
struct IWeaponController;

// What a battle tells the local player's ears, wherever it happens.
class BattleSounds final : public BaseGameObject {
 public:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void ListenToPlayer(Ref<IGamePlayerController> player);
  void ListenToWeapons(Ref<IPlayerWeaponController> weapons);
  void ListenToStuff(Ref<IStuffManager> stuff);
  void OnHit(EventParams event);
  void OnCombo(EventParams event);
  void OnFinished(EventParams event);
  void OnAmmoChanged(IWeaponController& weapon);
  void OnSecond();

  int m_lastAmmo = 0;  // in the clip
  int m_carried = 0;
};

}  // namespace game
