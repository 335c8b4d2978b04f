#pragma once
#include <string>

#include "engine/core/Scene.h"
#include "game/player/records/PlayerData.h"

namespace game {

struct IGamePlayerController;

struct PlayerDamageEventData {
  Ref<IGamePlayerController> Delaer;
  float Damage = 0;
  Vec3 DamageSourcePosition{0};
  Ref<SceneObject> PlayerReference;  // the local player's camera
  game::WeaponSlotType WeaponSlotType{};
  int CurrentHp = 0, CurrentArmor = 0;  // after the hit
  float Distance() const { return glm::distance(DamageSourcePosition, PlayerReference->Position()); }
};

struct PlayerDeathEventData {  // for the death screen
  Ref<IGamePlayerController> Killer, Victim;
  const IEquippedObject* KillerWeapon = nullptr;  // valid only during the event
  std::string KillerName;
  int Seconds = 0, AutoRespawnSeconds = 0;  // until the player may respawn; until it does so by itself
  int KillerArmor = 0, KillerHealth = 0, KillerMaxArmor = 0, KillerMaxHealth = 0;
  int KillerScoreVsYou = 0, YourScoreVsKiller = 0;  // how often each of the two has killed the other
  bool Suicide = false;
};

struct PlayerWasKilledEventData {  // whoever raises it fills in what is known there
  Ref<IGamePlayerController> Killer, Victim;
  std::string KillerName, VictimName;
  game::WeaponSlotType WeaponSlotType{};
  game::KillData KillData;
  game::DamageType DamageType{};
};

struct RemotePlayerDamageDealEventData {
  int Damage = 0;
  bool IsCritical = false;
};

}  // namespace game
