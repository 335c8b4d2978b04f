/*
 * Leads each push of the meta server, by its name, to the handler that takes it. An OnPush object
 * enters itself in the table when it is constructed, so the constants here and in other .cpp files
 * are the registrations. OnEvent finds the handler, which reads the JSON and raises events.
 * Handlers that end the connection do so through Lose.
 */
#include <algorithm>

#include "engine/core/PlainText.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/AbilityList.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/server/ServerError.h"
#include "game/meta/server/ServerEvents.h"
#include "game/services/StatisticSystem.h"
#include "game/session/DisconnectCause.h"

namespace game {
namespace {

// Made at the first call, because registrations in other .cpp files may run before this file's own
// statics are constructed.
std::map<std::string, OnPush, std::less<>>& Table() {
  static std::map<std::string, OnPush, std::less<>> table;
  return table;
}

// The error lives on the stack of ErrorRecieved, so the pointer is good only until that handler
// returns.
void Lose(DisconnectCause cause, const CS_ServerError* error = nullptr) {
  CinderLog::Log("Meta server disconnect: {0}", ToName(cause));
  Broadcaster::Raise(MetaServerDisconnect{cause, error});
}
void ConnectionStopped(const std::string&) { Lose(DisconnectCause::DisconnectedByMetaServer); }

bool RestorePlayer(const std::string& json) {
  const bool isRestored = Profile().Restore(json);
  if (isRestored) Broadcaster::Raise(PlayerUpdatedByServer{});
  return isRestored;
}

// A profile that comes before the configuration ends the connection: there are no weapons to play with yet.
void Player_Init(const std::string& json) {
  if (Model().GameConfig().weapons.empty()) return Lose(DisconnectCause::UnknownMetaServerError);
  if (!RestorePlayer(json)) return;
  // Needs the id that RestorePlayer has just read, so it can't move up.
  StatisticSystem::InitWithUserId(Profile().Id());
  Broadcaster::Raise(PlayerInitedByServer{});
}

void ErrorRecieved(const std::string& json) {
  CS_ServerError error;
  if (!ReadJson(json, error)) return Lose(DisconnectCause::UnknownMetaServerError);
  if (IsBlank(error.Code)) return Lose(DisconnectCause::UnknownMetaServerError, &error);
  CinderLog::LogError("Server error: {0}", json);
  // Goes out before Lose: a PendingRequest stops waiting on MetaServerDisconnect and would then
  // ignore the error instead of calling its refusal.
  Broadcaster::Raise(error);
  // A code that isn't listed is fatal, so a new harmless code must be added to the list.
  const bool isFatal = std::ranges::count(ServerErrorCodes::NotFatalErrorCodes, error.Code) == 0;
  if (isFatal) Lose(DisconnectCause::MetaServerError, &error);
}

const OnPush byHand[] = {
    {"player_init", Player_Init, PlayerState::Record},
    {"player", [](const std::string& json) { RestorePlayer(json); }, PlayerState::Record},
    {"close", ConnectionStopped},
    {"disconnect", ConnectionStopped},
    {"error", ErrorRecieved, TypeOf<CS_ServerError>},
    {"auth_ok", [](const std::string&) { CinderLog::Log("AuthOk"); }},
    {"choose_char", [](const std::string&) { CinderLog::Log("ChooseChar"); }},  // ignored: a player has one character
    {"cheat_success", [](const std::string&) { CinderLog::Log("CheatSuccess"); }},
};
// The abilities are kept in the model; the six pushes below are only raised as events.
const PushedAndKept<AbilityList> abilities{"ability"};
const Pushed<ServerStatusOk> alive{"status_ok"};
const Pushed<Maintenance> maintenance{"maintenance"};
const Pushed<ConnectToLobby> lobby{"lobby"};
const Pushed<PurchaseSuccess> offer{"shop_success"};
const Pushed<WeaponPurchaseSuccess> weapon{"weapon_new"};
const Pushed<WeaponUpgadePurchaseSuccess> upgrade{"upgrade_new"};

}  // namespace

bool ServerStatusOk::Settle() const {
  CinderLog::Log("StatusOk");
  return true;
}

OnPush::OnPush(std::string_view name, Handler handler, const TypeInfo& (*itsRecord)())
    : handle(handler), record(itsRecord) {
  // The first registration of a name wins, as emplace doesn't replace an entry. Copying just the
  // OnPush part is enough, since Pushed and PushedAndKept add no fields.
  Table().emplace(name, *this);
}

const std::map<std::string, OnPush, std::less<>>& ServerHandlers::Handlers() { return Table(); }

void ServerHandlers::OnEvent(const std::string& eventName, const std::string& json) {
  const auto push = Table().find(eventName);
  if (push != Table().end()) return push->second.handle(json);
  Log::Dropped("Push \"" + eventName + "\" is dropped: nobody takes it");
}

}  // namespace game
