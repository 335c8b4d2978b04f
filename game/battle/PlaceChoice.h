#pragma once
#include "game/battle/RespawnController.h"

// Where one begins a life in a battle.
namespace game {

bool IsPlaced(const PlayerModel& player);         // it is known where he is
bool HasJustComeBack(const PlayerModel& player);  // to life, and can still be moved

// If possible one at which nobody stands or comes, and which no opponent sees. Null: there are no places.
Ref<RespawnController> ChoosePlace(const PlayerModel& player);

// For somebody who can still be moved, when another one has chosen the same place. Null: he may stay.
Ref<RespawnController> ChooseToGiveWay(const PlayerModel& player);

}  // namespace game
