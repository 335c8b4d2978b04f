#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "game/data/ModeData.h"
#include "game/meta/BotModels.h"
#include "game/meta/ProfileRecords.h"

namespace game {

// Messages about a match, from the meta server and to it. Beside each record stands the name of its message.

struct CurrentMatchInfo {  // "match_wait"
  enum class MatchStates { Unknown = -1, Wait, Starting, WaitMaster, WaitInvite, Game, End, Destroy };
  std::string GUID;
  int CurrentTimerState = 0;  // seconds left of the countdown
  std::string s;              // name of the state
  MatchStates State = MatchStates::Unknown;
  GameModeType Mode = GameModeType::None;
  std::string Scene;  // empty: the server doesn't say it
  bool Settle();
  bool CheckState(std::string_view name) const { return s == name; }

  static void Fields(auto&& field) {
    using T = CurrentMatchInfo;
    field("r", &T::GUID);
    field("w", &T::CurrentTimerState);
    field(Names<&T::s>);
    field("gmt", &T::Mode);
    field("sn", &T::Scene);
  }
};

struct MatchStartData {
  struct Config {
    std::string Scene, MaxPlayers;
    bool BotsUsed = false;
    GameModeParameters Parameters;

    static void Fields(auto&& field) {
      using T = Config;
      field(CamelCase<&T::Scene>);
      field("max_player", &T::MaxPlayers);
      field("bots", &T::BotsUsed);
      field(CamelCase<&T::Parameters>);
    }
  };
  std::string RoomID, GameMode, SceneName;
  std::vector<std::string> CurrentRoomWeapons, CurrentAbilities;
  Config Configuration;
  std::map<std::string, std::string> UsersTeam;  // user id to "red", "blue" or "none"
  game::GameModeType GameModeType = game::GameModeType::Deathmatch;

  bool IsValid() const;  // whether it names a room
  bool Settle();

  static void Fields(auto&& field) {
    using T = MatchStartData;
    field("rn", &T::RoomID);
    field("gmt", &T::GameMode);
    field("sn", &T::SceneName);
    field("wl", &T::CurrentRoomWeapons);
    field("aa", &T::CurrentAbilities);
    field("cfg", &T::Configuration);
    field("ut", &T::UsersTeam);
  }
};

struct MatchCreate : MatchStartData {};   // "match_create"
struct MatchInvite : MatchStartData {};   // "match_invite"
struct MatchNewUser : MatchStartData {};  // "match_newuser"
struct MatchLeaved {};                    // "battle_leaveMatch"

struct BotPackage {  // "match_newbot"
  std::string ID, team, name;
  int avatar = 0;
  BotConfigModel data;
  CS_BotSkinModel skin;
  std::vector<PlayerWeapon> weapons;
  PlayerDynamicInfo info;
};

struct MatchDelBot {  // "match_delbot"
  int id = 0;
  bool Settle() const { return id != 0; }
  static void Fields(auto&& field) { field("i", &MatchDelBot::id); }
};

struct BattleRoomInfo {  // "battle_room_info"
  std::string room;
  bool started = false;
  float time_left = 0;
  std::optional<std::string> lead;  // who leads if there are no teams; none: nobody is there
  int red = 0, blue = 0;
  float wagon = 0;

  std::string ToString() const;
};

enum class PhotonErrorCode { Unknown, DisconnectedFromPhoton, RoomCreationFailed, RoomJoinFailed, MasterChanged };
struct PhotonError {  // "photon_error"
  int i = 0;          // PhotonErrorCode
  std::string s;      // what went wrong; by default the code's name

  PhotonError() = default;
  explicit PhotonError(PhotonErrorCode code, std::string text = {});
  std::string ToString() const;
  static void Fields(auto&& field) { field(Names<&PhotonError::i, &PhotonError::s>); }
};

}  // namespace game
