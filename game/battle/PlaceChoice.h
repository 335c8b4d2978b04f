#pragma once
#include "game/battle/RespawnController.h"

// Where one begins a life in a battle.
namespace game {

bool IsPlaced(const PlayerModel& player);  // it is known where he is

// A place at which nobody stands or comes, and which no opponent sees. Null: there is none.
Ref<RespawnController> FindSafePlace(const PlayerModel& player);
Ref<RespawnController> ChoosePlace(const PlayerModel& player);  // else the best that there is; null: there are no places

// Two have chosen the same place, and this one is to give way, if he still can: to people before the battle begins if he is a
// bot, else to whoever was there before.
bool IsInTheWay(const PlayerModel& player);

}  // namespace game
