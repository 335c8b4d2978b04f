#pragma once
#include <string>
#include "game/meta/ClientServerCommands.h"

namespace game {

struct CS_ServerError;
enum class DisconnectCause : int;

// What the meta server pushes: one method for each command, given the payload as JSON. Applied at most once a frame.
class Response {
 public:
  void GameConfig(const std::string& json);
  void Player_Init(const std::string& json);
  void Player(const std::string& json);
  void Abilities(const std::string& json);
  void ConnectionStopped(const std::string& json);
  void ErrorRecieved(const std::string& json);
  void MaintenanceRecieved(const std::string& json);
  void MatchRewardObtained(const std::string& json);
  void MatchLeaved(const std::string& json);
  void MatchWaitUpdate(const std::string& json);
  void MatchCreate(const std::string& json);
  void MatchInvite(const std::string& json);
  void MatchNewUser(const std::string& json);
  void MatchNewBot(const std::string& json);
  void MatchDelBot(const std::string& json);
  void DailyQuestsUpdated(const std::string& json);
  void StoreUpdated(const std::string& json);
  void PurchaseSuccess(const std::string& json);
  void BattlePassUpdated(const std::string& json);
  void AuthOk(const std::string& json);
  void StatusOk(const std::string& json);
  void ChooseChar(const std::string& json);
  void WeaponPurchased(const std::string& json);
  void WeaponUpgradePurchased(const std::string& json);
  void ConnectToLobby(const std::string& json);
  void CheatSuccess(const std::string& json);
  void NotifyConnectionStopped(DisconnectCause, const CS_ServerError* = nullptr);
};

struct PushHandler {
  ClientServerCommands command;
  void (Response::*handle)(const std::string& json);
};
inline constexpr PushHandler PushHandlers[] = {
    {ClientServerCommands::cfg, &Response::GameConfig},
    {ClientServerCommands::player_init, &Response::Player_Init},
    {ClientServerCommands::player, &Response::Player},
    {ClientServerCommands::ability, &Response::Abilities},
    {ClientServerCommands::close, &Response::ConnectionStopped},
    {ClientServerCommands::disconnect, &Response::ConnectionStopped},
    {ClientServerCommands::error, &Response::ErrorRecieved},
    {ClientServerCommands::maintenance, &Response::MaintenanceRecieved},
    {ClientServerCommands::match_reward, &Response::MatchRewardObtained},
    {ClientServerCommands::battle_leaveMatch, &Response::MatchLeaved},
    {ClientServerCommands::match_wait, &Response::MatchWaitUpdate},
    {ClientServerCommands::match_create, &Response::MatchCreate},
    {ClientServerCommands::match_invite, &Response::MatchInvite},
    {ClientServerCommands::match_newuser, &Response::MatchNewUser},
    {ClientServerCommands::match_newbot, &Response::MatchNewBot},
    {ClientServerCommands::match_delbot, &Response::MatchDelBot},
    {ClientServerCommands::daily_quest, &Response::DailyQuestsUpdated},
    {ClientServerCommands::prem_store, &Response::StoreUpdated},
    {ClientServerCommands::shop_success, &Response::PurchaseSuccess},
    {ClientServerCommands::battle_pass, &Response::BattlePassUpdated},
    {ClientServerCommands::auth_ok, &Response::AuthOk},
    {ClientServerCommands::status_ok, &Response::StatusOk},
    {ClientServerCommands::choose_char, &Response::ChooseChar},
    {ClientServerCommands::weapon_new, &Response::WeaponPurchased},
    {ClientServerCommands::upgrade_new, &Response::WeaponUpgradePurchased},
    {ClientServerCommands::lobby, &Response::ConnectToLobby},
    {ClientServerCommands::cheat_success, &Response::CheatSuccess},
};

// Pushes that wait. Kept while the game is paused, dropped with the connection.
struct ServerHandlers {
  static void OnEvent(std::string eventName, std::string json);
  static void Dispatch();
  static void ClearResponseObjects();
};

}  // namespace game
