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
  Ref<SceneObject> PlayerReference;  // the victim's camera, or a bot's own object
  game::WeaponSlotType WeaponSlotType{};
  int CurrentHp = 0, CurrentArmor = 0;  // after the hit
  float Distance() const { return glm::distance(DamageSourcePosition, PlayerReference->Position()); }
};

struct PlayerDeathEventData {  // for the death screen
  Ref<IGamePlayerController> Killer, Victim;
  const IEquippedObject* KillerWeapon = nullptr;  // valid only during the event
  std::string KillerName;
  int Seconds = 0;             // until the player may respawn
  int AutoRespawnSeconds = 0;  // until the player respawns by itself
  int KillerArmor = 0, KillerHealth = 0, KillerMaxArmor = 0, KillerMaxHealth = 0;
  int KillerScoreVsYou = 0;   // how often the victim has killed the killer: the two names are swapped
  int YourScoreVsKiller = 0;  // how often the killer has killed the victim
  bool Suicide = false;
};

struct PlayerWasKilledEventData {  // each client fills in what it knows of the kill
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
