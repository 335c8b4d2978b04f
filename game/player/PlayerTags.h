#pragma once
#include <string_view>

#include "game/foundation/Game.h"

namespace game {

// Tags of a character's object, and of all its parts that can be hit.
struct PlayerTags {
  static constexpr std::string_view LOCAL_PLAYER = "Player", ENEMY = "Enemy", FRIEND = "Friend", DEAD = "Dead";
  static constexpr std::string_view ENEMY_SHIELD = "EnemyShield";  // a dome that stops this client's shots
  static constexpr std::string_view All[] = {LOCAL_PLAYER, ENEMY, FRIEND, DEAD, ENEMY_SHIELD};
};

}  // namespace game
