/*
 * Turns what the client wants from the meta server into a command name and a JSON text. Every
 * request ends in Command, which hands both to the ServerManager. Single values go through
 * Player_Update, records through WriteJson, and the rest are put together with ToText. Nothing
 * here waits for an answer; what the server says comes back as pushes.
 */
#include "game/meta/server/Request.h"

#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "game/battle/BattleFinishedData.h"
#include "game/data/Config.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/ServerManager.h"
#include "game/services/ISocialManager.h"
#include "game/session/match/MatchRecords.h"

namespace game {
namespace {

// Texts may come from anywhere: what isn't UTF-8 in them is replaced.
std::string ToText(const Json& payload) { return payload.dump(-1, ' ', false, Json::error_handler_t::replace); }

int PlayerLevel() { return Profile().PlayerDynamicInfo().Level; }

}  // namespace

void Request::Command(ClientServerCommands command, std::string_view json) {
  // Without a manager the command is dropped without a log line.
  const Ref<ServerManager> manager = ServerManager::Instance();
  // A command without a payload carries the player's level: {"i":7} at level 7. The text made here
  // lives only until Send returns.
  if (manager) manager->Send(EnumName(command), json.empty() ? ToText({{"i", PlayerLevel()}}) : json);
}

// The key tells the type of the value: "s" for a text, "i" for a number in the overload below.
void Request::Player_Update(ClientServerCommands command, std::string_view value) {
  Command(command, ToText({{"s", value}}));
}
void Request::Player_Update(ClientServerCommands command, int value) { Command(command, ToText({{"i", value}})); }

void Request::Login() {
  const auto [platform, userId] = Model().GetPlatformUserId();
  LoginPlatform(platform, userId);
}

// The id alone signs a player in, and players mail their logs, so the log doesn't contain it.
void Request::LoginPlatform(SocialPlatform platform, std::string_view userId) {
  CinderLog::Log("LoginPlatform data: [{0},***]", EnumName(platform));
  // The keys are sent in the order written here, and a test in Dialogs_test.cpp expects "lg" first
  // and "tp" second.
  Command(ClientServerCommands::auth_platform, ToText({{"lg", userId},
                                                       {"tp", EnumName(platform)},
                                                       {"vr", "0.0.0"},
                                                       {"vc", "0"},
                                                       {"pl", "android"},
                                                       {"ch", ""},
                                                       {"pvr", Config::Instance().PhotonRoom}}));
}

void Request::JoinLobby() {
  CinderLog::Log("Sending lobby request");
  // The 0 picks the int overload, so the server gets {"i":0} and not the player's level.
  Player_Update(ClientServerCommands::lobby_join, 0);
}

void Request::Battle_TryStartCustom(std::string_view sceneName, std::string_view matchType, bool enableBot) {
  CinderLog::Log("Sending matchmaking request with map {0}, type {1}", sceneName, matchType);
  Command(ClientServerCommands::battle_trystart_custom,
          ToText({{"sc", sceneName}, {"gt", matchType}, {"b", enableBot}}));
}

void Request::Battle_Result(const BattleResultMetaServer& result) {
  // Here enum values are written as names; the other WriteJson calls in this file don't ask for
  // that.
  Command(ClientServerCommands::battle_result, WriteJson(result, {.enumNames = true}));
}
void Request::SendBattleRoomInfo(const BattleRoomInfo& info) {
  CinderLog::Log("{0}", info.ToString());
  Command(ClientServerCommands::battle_room_info, WriteJson(info));
}
void Request::HideBattleRoom(std::string_view roomId) { Player_Update(ClientServerCommands::battle_room_hide, roomId); }

// The parameter's type needs game::, because inside Request the plain name means this method.
void Request::PhotonError(const game::PhotonError& error) {
  CinderLog::LogError("Sending PhotonError message: {0}", error.ToString());
  Command(ClientServerCommands::photon_error, WriteJson(error));
}

// Sends the same record as Player_ProgressWeaponBuy; the command alone tells an upgrade from a
// purchase.
void Request::Player_WeaponUpgrade(const CS_ProgressBuyModel& node) {
  Command(ClientServerCommands::player_set_wpngrade, WriteJson(node));
}
void Request::Player_ProgressWeaponBuy(const CS_ProgressBuyModel& node) {
  Command(ClientServerCommands::player_set_wpnbuy, WriteJson(node));
}

// Sends no receipt of a payment platform: the player pays with the game's own money.
void Request::BuyItem(const ClientReceipt& receipt) {
  // The keys "receipt" and "transaction" are still sent, with null as their value.
  Command(
      ClientServerCommands::shop_buy,
      ToText({{"key", receipt.key}, {"receipt", nullptr}, {"platform", receipt.platform}, {"transaction", nullptr}}));
}

// All callers share one object, made at the first call. The type is written game::Request since
// the plain name means this method here.
Request& ClientServerController::Request() {
  static Global<game::Request> request;
  return *request;
}

}  // namespace game
