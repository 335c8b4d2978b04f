#pragma once
#include "game/battle/RespawnController.h"

// Chooses where a player begins a life in a battle.
namespace game {

bool IsPlaced(const PlayerModel& player);         // this client knows where the player is
bool HasJustComeBack(const PlayerModel& player);  // the player has just come back to life, and can still be moved

// A place for the player, if possible one at which nobody stands or is about to come, and which no opponent sees.
// Null: the map has no places.
Ref<RespawnController> ChoosePlace(const PlayerModel& player);

// Another place for a player who can still be moved, if somebody else has chosen the same one. Null: the player stays.
Ref<RespawnController> ChooseToGiveWay(const PlayerModel& player);

}  // namespace game
