#pragma once
#include <string>

#include "game/session/match/MatchRecords.h"

namespace game {

// The room that this client is in, or on its way to.
struct RoomPlan {
  game::RoomType type = game::RoomType::None;
  GameModeType mode = GameModeType::None;
  std::string map = {};   // the room's scene
  std::string name = {};  // empty: any that fits
  bool isHost = false;    // makes a match's room; the others join it

  static RoomPlan Lobby(std::string name);  // no name: a lobby of one's own
  static RoomPlan Match(const MatchStartData& match, bool isHost);

  // Ask the room service; false: it doesn't listen now.
  bool Enter() const;
  bool EnterOwn() const;  // makes a new room, whatever `name` says
};

}  // namespace game
