#include "game/meta/server/ServerHandlers.h"

#include <algorithm>
#include <cstdint>

#include "engine/core/PlainText.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/AbilityList.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/rewards/DailyTasks.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/ClientServerCommands.h"
#include "game/meta/server/PushReader.h"
#include "game/meta/server/ServerError.h"
#include "game/services/StatisticSystem.h"
#include "game/session/DisconnectCause.h"
#include "game/tutorial/ITutorialManager.h"

namespace game {
namespace {

using Codes = BroadcasterEventCodes;

void Raise(Codes code, EventParams arguments = {}) { Bus().Invoke(code, std::move(arguments)); }

void GameConfig(const std::string& json) {
  if (Model().GameConfig().Restore(json)) Raise(Codes::GameConfigUpdatedByServer);
}
void Abilities(const std::string& json) { Model().Abilities().Restore(json); }
void DailyQuestsUpdated(const std::string& json) { Model().DailyTasks().Restore(json); }
void StoreUpdated(const std::string& json) { Model().ShopItems().Restore(json); }
void BattlePassUpdated(const std::string& json) { Model().BattlePass().Restore(json); }

bool RestorePlayer(const std::string& json) {
  const bool isRestored = Profile().Restore(json);
  if (isRestored) Raise(Codes::PlayerUpdatedByServer);
  return isRestored;
}
void Player(const std::string& json) { RestorePlayer(json); }
void Player_Init(const std::string& json) {
  if (!RestorePlayer(json)) return;
  StatisticSystem::InitWithUserId(Profile().Id());
  TheGame::ioc().getClass<ITutorialManager>();  // it listens from now on
  Raise(Codes::PlayerInitedByServer);
}

void NotifyConnectionStopped(DisconnectCause cause, std::optional<CS_ServerError> error = {}) {
  CinderLog::Log("Meta server disconnect: {0}", ToName(cause));
  Raise(Codes::MetaServerDisconnect, {cause, std::move(error)});
}
void ConnectionStopped(const std::string&) { NotifyConnectionStopped(DisconnectCause::DisconnectedByMetaServer); }

void ErrorRecieved(const std::string& json) {
  CS_ServerError error;
  if (!ReadJson(json, error)) return NotifyConnectionStopped(DisconnectCause::UnknownMetaServerError);
  if (IsBlank(error.Code)) {
    return NotifyConnectionStopped(DisconnectCause::UnknownMetaServerError, error);
  }
  CinderLog::LogError("Server error: {0}", json);
  Raise(Codes::Error, error);
  const bool isFatal = std::ranges::count(ServerErrorCodes::NotFatalErrorCodes, error.Code) == 0;
  if (isFatal) NotifyConnectionStopped(DisconnectCause::MetaServerError, error);
}

void AuthOk(const std::string&) { CinderLog::Log("AuthOk"); }
void StatusOk(const std::string&) {
  CinderLog::Log("StatusOk");
  Raise(Codes::ServerStatusOk);
}

// The push as it came.
template <Codes code> void PassOn(const std::string& json) { Raise(code, json); }
template <Codes code> void Tell(const std::string&) { Raise(code); }

// Only the member "i" or "s".
template <Codes code, class T> void PassOnMember(const std::string& json) {
  constexpr std::string_view name = std::is_same_v<T, std::string> ? "s" : "i";
  const std::optional<Json> push = ParsePush(json, EnumName(code), {name});
  T value{};
  if (push && FromJson((*push)[name], value)) Raise(code, value);
}

struct PushHandler {
  ClientServerCommands command;
  void (*handle)(const std::string& json);
};

// Any other event is dropped.
constexpr PushHandler Handlers[] = {
    {ClientServerCommands::cfg, GameConfig},
    {ClientServerCommands::player_init, Player_Init},
    {ClientServerCommands::player, Player},
    {ClientServerCommands::ability, Abilities},
    {ClientServerCommands::close, ConnectionStopped},
    {ClientServerCommands::disconnect, ConnectionStopped},
    {ClientServerCommands::error, ErrorRecieved},
    {ClientServerCommands::maintenance, PassOnMember<Codes::Maintenance, std::int64_t>},
    {ClientServerCommands::match_reward, PassOn<Codes::MatchReward>},
    {ClientServerCommands::battle_leaveMatch, PassOn<Codes::MatchLeaved>},
    {ClientServerCommands::match_wait, PassOn<Codes::MatchStateUpdate>},
    {ClientServerCommands::match_create, PassOn<Codes::MatchCreate>},
    {ClientServerCommands::match_invite, PassOn<Codes::MatchInvite>},
    {ClientServerCommands::match_newuser, PassOn<Codes::MatchNewUser>},
    {ClientServerCommands::match_newbot, PassOn<Codes::MatchNewBot>},
    {ClientServerCommands::match_delbot, PassOn<Codes::MatchDelBot>},
    {ClientServerCommands::daily_quest, DailyQuestsUpdated},
    {ClientServerCommands::prem_store, StoreUpdated},
    {ClientServerCommands::shop_success, Tell<Codes::PurchaseSuccess>},
    {ClientServerCommands::battle_pass, BattlePassUpdated},
    {ClientServerCommands::auth_ok, AuthOk},
    {ClientServerCommands::status_ok, StatusOk},
    {ClientServerCommands::weapon_new, PassOnMember<Codes::WeaponPurchaseSuccess, int>},
    {ClientServerCommands::upgrade_new, PassOnMember<Codes::WeaponUpgadePurchaseSuccess, int>},
    {ClientServerCommands::lobby, PassOnMember<Codes::ConnectToLobby, std::string>},
};

}  // namespace

void ServerHandlers::OnEvent(const std::string& eventName, const std::string& json) {
  const auto command = EnumValue<ClientServerCommands>(eventName);
  const auto handler = std::ranges::find(Handlers, command, &PushHandler::command);
  if (handler != std::end(Handlers)) handler->handle(json);
}

}  // namespace game
