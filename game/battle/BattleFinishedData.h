#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/meta/GameModeType.h"
#include "game/meta/PlayerAppearance.h"
#include "game/meta/PlayerModel.h"
#include "game/meta/rewards/MatchReward.h"

namespace game {

struct BattleFinishedPlayer {
  std::string Name;
  std::map<ScoreType, int> Scores;
  game::Team Team = game::Team::none;
  bool IsLocalPlayer = false, IsPlayer = true;
  int WeaponId = 0;
  std::string WeaponSkinId;
  int AvatarIndex = 0;
  PlayerAppearance SkinConfiguration;
  bool IsBestIn(ScoreType) const;
};

// How a battle ended.
struct BattleFinishedData : Tracked {
  enum class MatchResult { Win, Fail, Draw };  // for the local player
  GameModeType Mode = GameModeType::None;
  std::string RoomId;
  MatchResult Result = MatchResult::Draw;
  int FriendScore = 0, EnemyScore = 0;
  std::vector<BattleFinishedPlayer> AllPlayers;  // best first
  std::optional<game::MatchReward> MatchReward;  // once the server has sent it
};

// "battle_result". Enumerations by name.
struct ServerBattlePlayer {
  std::string id;
  std::map<std::string, int> s;  // scores by name: "Points", "Kills", "Assists", "Deaths"
  game::Team t = game::Team::none;

  static void Fields(auto&& field) {
    using T = ServerBattlePlayer;
    field("id", &T::id);
    field("s", &T::s);
    field("t", &T::t);
  }
};
struct BattleResultMetaServer {
  explicit BattleResultMetaServer(const BattleFinishedData&);
  std::string bid;  // room
  BattleFinishedData::MatchResult mr = BattleFinishedData::MatchResult::Draw;
  bool bt = false;                         // the local player fought for blue
  int fs = 0, es = 0;                      // scores: friends, enemies
  std::map<std::string, std::string> bsp;  // who was best in each score
  std::vector<ServerBattlePlayer> al;

  static void Fields(auto&& field) {
    using T = BattleResultMetaServer;
    field("bid", &T::bid);
    field("mr", &T::mr);
    field("bt", &T::bt);
    field("fs", &T::fs);
    field("es", &T::es);
    field("bsp", &T::bsp);
    field("al", &T::al);
  }
};

}  // namespace game
