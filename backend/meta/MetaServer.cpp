#include "backend/meta/MetaServer.h"

#include <algorithm>
#include <set>

#include "backend/meta/Account.h"
#include "backend/meta/BattlePass.h"
#include "backend/meta/DailyTasks.h"
#include "backend/meta/Market.h"
#include "backend/meta/MatchResult.h"
#include "backend/meta/ProfileKeys.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace backend {

const std::map<std::string_view, MetaServer::Handler> MetaServer::Handlers = {
    {"photon_status", &MetaServer::StayAlive},
    {"player_get", [](auto& server, auto& client, auto&) { server.PushPlayer(client); }},
    {"lobby_join", &MetaServer::JoinLobby},
    {"tutor_step", &MetaServer::StepTutorial},
    {"player_set_wpnbuy", &MetaServer::BuyWeapon},
    {"player_set_wpngrade", &MetaServer::BuyUpgrade},
    {"shop_buy", &MetaServer::BuyOffer},
    {"player_event", &MetaServer::CountAction},
    {"daily_collect", &MetaServer::CollectTask},
    {"admin_reload", &MetaServer::Reload},
    {"battle_trystart",
     [](auto& server, auto& client, auto&) {
       const auto fits = [&](auto& other) { return other.second.profile->version == client.profile->version; };
       const bool isAlone = std::ranges::count_if(server.m_clients, fits) == 1;
       server.m_matches.Start(client.peer, *client.profile, isAlone);
     }},
    {"battle_trystart_custom",
     [](auto& server, auto& client, auto& wish) {
       if (!server.m_matches.StartCustom(client.peer, *client.profile, wish))
         server.Complain(client.peer, "wants a mode or a scene that there isn't");
     }},
    {"battle_leaveMatch", &MetaServer::LeaveMatch},
    {"battle_ready", &MetaServer::HostIsReady},
    {"battle_join", &MetaServer::GuestIsReady},
    {"battle_master_chng", [](auto& server, auto& client, auto&) { server.m_matches.Lead(client.peer); }},
    {"room_enter_error",
     [](auto& server, auto& client, auto& room) { server.m_matches.Fail(client.peer, Text(room, "r")); }},
    {"battle_result", &MetaServer::TakeResult},
    {"player_pause", &MetaServer::Ignore},
    {"chat", &MetaServer::Ignore},
    {"photon_error", &MetaServer::Ignore},
    {"battle_room_info", &MetaServer::Ignore},
    {"battle_room_hide", &MetaServer::Ignore},  // anybody could hide others' rooms by it: see HideBattle
};

// The commands by which a player chooses a name, a look and gear. Each is answered with the profile, changed or not.
const std::map<std::string_view, MetaServer::Setter> MetaServer::Setters = {
    {"player_set_name", account::SetName},          {"player_set_avatar", account::SetAvatar},
    {"player_set_skin", account::SetSkin},          {"player_set_ability", account::SetAbility},
    {"player_set_weapon", account::SetWeapon},      {"player_swap_weapon", account::SwapWeapons},
    {"player_set_wpnskin", account::SetWeaponSkin},
};

MetaServer::MetaServer(MetaSettings settings)
    : m_settings(std::move(settings)), m_tables(Tables::Load(m_settings.content / "meta")),
      m_profiles(m_settings.data / "profiles", Member(m_tables.accounts, m_settings.account)),
      m_random(m_settings.seed),
      m_matches(
          m_tables, [this](int peer, std::string_view name, const Json& content) { Push(peer, name, content); },
          m_settings.countdown, m_settings.seed) {
  if (!Member(m_tables.accounts, m_settings.account).is_object()) {
    throw std::invalid_argument("There is no account \"" + m_settings.account + "\"");
  }
}

void MetaServer::Step(double now, double utc) {
  m_now = now;
  m_utc = utc;
  SocketIoServer::Step(now, utc);
  m_matches.Step(now);
  m_profiles.Step(now);
  const std::int64_t day = tasks::DayOf(utc);
  if (std::exchange(m_day, day) == day) return;
  for (auto& [peer, client] : m_clients) {
    const Json before = client.profile->package;
    if (!tasks::BeginDay(m_tables, *client.profile, utc)) continue;
    Changed(client);
    if (client.profile->package != before) PushPlayer(client);  // yesterday's tasks have paid
    PushTasks(client);
  }
}

engine::Answer MetaServer::Get(std::string_view target) {
  const std::string_view path = target.substr(0, target.find_first_of("?#"));
  if (path.starts_with("/status/")) return Status();
  const std::filesystem::path file = path.substr(std::min(path.find_first_not_of('/'), path.size()));
  const bool isInside = !file.empty() && std::ranges::find(file, "..") == file.end();
  auto body = isInside ? engine::ReadFile(m_settings.content / "remote" / file) : std::nullopt;
  if (!body) return {};
  return {200, file.extension() == ".json" ? "application/json" : "application/octet-stream", std::move(*body)};
}

engine::Answer MetaServer::Status() const {
  std::set<std::string> languages;
  std::error_code none;
  for (const auto& texts : std::filesystem::directory_iterator(m_settings.content / "remote/locales", none))
    languages.insert(texts.path().stem());
  const Json status = {{"serverStatus", serverStatus},
                       {"maintenanceTime", maintenanceTime},
                       {"versionStatus", versionStatus},
                       {"supportedLanguages", languages},
                       {"url", url}};
  return {200, "application/json", status.dump()};
}

void MetaServer::Announce(std::string_view name, std::string_view json) {
  if (const auto content = engine::ParseJson(json)) PushToAll(name, *content);
}

void MetaServer::Command(int peer, const std::string& name, const Json& arguments) {
  if (name == "auth_platform") return SignIn(peer, arguments);
  const auto client = m_clients.find(peer);
  const auto handler = Handlers.find(name);
  const auto setter = Setters.find(name);
  if (client == m_clients.end() || (handler == Handlers.end() && setter == Setters.end())) {
    return Complain(peer, "sent " + Json(name).dump(-1, ' ', true).substr(0, 40) + ", which is ignored");
  }
  if (handler != Handlers.end()) return handler->second(*this, client->second, arguments);
  setter->second(m_tables, client->second.profile->package, arguments);
  Changed(client->second);
  PushPlayer(client->second);
}

void MetaServer::Left(int peer) {
  m_matches.Forget(peer);
  const auto client = m_clients.find(peer);
  if (client == m_clients.end()) return;
  LeaveLobby(client->second);
  client->second.profile->peer = 0;
  m_clients.erase(client);
}

void MetaServer::SignIn(int peer, const Json& arguments) {
  constexpr std::size_t longestName = 200;
  const std::string kind = Text(arguments, "tp"), name = Text(arguments, "lg"), user = kind + ":" + name,
                    version = Text(arguments, "pvr");
  if (kind.empty() || name.empty() || user.size() > longestName || version.size() > longestName) {
    return Complain(peer, "signs in without a name");
  }
  const auto known = m_clients.find(peer);
  if (known != m_clients.end() && known->second.user == user) return PushPlayer(known->second);
  Left(peer);
  Profile* profile = m_profiles.Find(user);
  if (!profile && !AdmitNewcomer(peer)) {
    Push(peer, "error", {{"tp", "err_many_players"}, {"i", 0}, {"s", ""}});
    return HangUp(peer);
  }
  if (!profile) profile = &m_profiles.Add(user);
  if (profile->since == 0) profile->since = m_utc;
  HangUp(profile->peer);  // an older client of the same player
  profile->peer = peer;
  profile->version = version;
  PushEverything(m_clients[peer] = {.peer = peer, .user = user, .profile = profile});
}

// Limits new players from one address: 300 may come at once, as from a school, and after that one a second.
bool MetaServer::AdmitNewcomer(int peer) {
  constexpr double AtOnce = 300;
  std::erase_if(m_busyUntil, [this](const auto& entry) { return entry.second < m_now; });
  const std::string address = addressOf ? addressOf(peer) : "";
  if (address.empty()) return true;
  double& busyUntil = m_busyUntil[address];
  if (busyUntil >= m_now + AtOnce) return false;
  busyUntil = std::max(busyUntil, m_now) + 1;
  return true;
}

// The profile comes last: as it arrives, the client's services read everything that was pushed before it.
void MetaServer::PushEverything(Client& client) {
  Push(client.peer, "auth_ok", Json::object());
  Push(client.peer, "cfg", m_tables.cfg);
  Push(client.peer, "ability", m_tables.ability);
  client.store = Offers(client);
  Push(client.peer, "prem_store", client.store);
  PushPass(client);
  PushTasks(client);
  Push(client.peer, "player_init", account::Complete(m_tables, client.profile->package, m_utc));
}

void MetaServer::PushPlayer(Client& client) {
  Push(client.peer, "player", account::Complete(m_tables, client.profile->package, m_utc));
  if (client.pass != Member(client.profile->package, keys::Pass)) PushPass(client);
  if (Json offers = Offers(client); client.store != offers) {
    client.store = std::move(offers);
    Push(client.peer, "prem_store", client.store);
  }
}

Json MetaServer::Offers(const Client& client) const {
  Json items = Json::array();
  for (Json offer : Member(m_tables.premStore, "items")) {
    if (!market::IsOfUse(m_tables, client.profile->package, offer, m_utc)) continue;
    if (const double ends = Number(offer, "time"); ends > 0)
      offer["time"] = static_cast<std::int64_t>(client.profile->since + ends);
    items.push_back(std::move(offer));
  }
  return {{"items", std::move(items)}};
}

void MetaServer::PushPass(Client& client) {
  client.pass = Member(client.profile->package, keys::Pass);
  Push(client.peer, "battle_pass", pass::Push(m_tables, client.profile->package));
}

void MetaServer::PushTasks(const Client& client) {
  Push(client.peer, "daily_quest", tasks::Push(m_tables, *client.profile, m_utc));
}

// Sends the client the changed profile, from which it shows what is new. False: the purchase was refused, and the
// client is told why.
bool MetaServer::FinishPurchase(Client& client, const std::string& refusal, int node) {
  if (!refusal.empty()) {
    Push(client.peer, "error", {{"tp", refusal}, {"i", node}, {"s", ""}});
    return false;
  }
  Changed(client);
  PushPlayer(client);
  return true;
}

void MetaServer::StayAlive(Client& client, const Json&) {
  m_matches.Hear(client.peer);
  Push(client.peer, "status_ok", Json::object());
}

void MetaServer::JoinLobby(Client& client, const Json&) {
  constexpr int seats = 8;
  // Whoever has just asked for a match hears only now that they wait for one. They also have to hear that it's over.
  if (m_matches.IsOnTheWay(client.peer)) LeaveMatch(client, {});
  m_matches.Leave(client.peer);
  LeaveLobby(client);
  int lobby = 1;
  while (m_lobbies[lobby] >= seats) ++lobby;
  ++m_lobbies[client.lobby = lobby];
  Push(client.peer, "lobby", {{"s", "lobby-" + std::to_string(lobby)}});
}

void MetaServer::LeaveLobby(Client& client) {
  if (const int lobby = std::exchange(client.lobby, 0)) --m_lobbies[lobby];
}

void MetaServer::StepTutorial(Client& client, const Json& arguments) {
  Json& package = client.profile->package;
  const int step = Int(arguments, "i");
  if (step == Int(package[keys::Person], keys::TutorialStep) + 1) {
    package[keys::Person][keys::TutorialStep] = step;
    package[keys::IsNew] = false;
    Changed(client);
  }
  PushPlayer(client);
}

void MetaServer::BuyWeapon(Client& client, const Json& arguments) {
  const int node = Int(arguments, "i");
  const auto refusal = market::BuyNode(m_tables, client.profile->package, node, market::NodeKind::Weapon);
  if (FinishPurchase(client, refusal, node))
    Push(client.peer, "weapon_new", {{"i", Int(*m_tables.Node(node), "weapon_id")}});
}

void MetaServer::BuyUpgrade(Client& client, const Json& arguments) {
  const int node = Int(arguments, "i");
  const auto refusal = market::BuyNode(m_tables, client.profile->package, node, market::NodeKind::Upgrade);
  if (FinishPurchase(client, refusal, node)) Push(client.peer, "upgrade_new", {{"i", node}});
}

void MetaServer::BuyOffer(Client& client, const Json& arguments) {
  const auto refusal =
      market::BuyOffer(m_tables, client.profile->package, Text(arguments, "key"), m_utc - client.profile->since, m_utc);
  if (FinishPurchase(client, refusal)) Push(client.peer, "shop_success", Json::object());
}

// A client reports actions every second in a battle, and losing a few hurts nobody: so the profile is saved only
// after a while. But a finished task is saved at once: after midnight nobody could finish it again.
void MetaServer::CountAction(Client& client, const Json& arguments) {
  constexpr double patience = 15;
  const tasks::Growth growth = tasks::Count(m_tables, *client.profile, arguments, m_utc);
  if (growth == tasks::Growth::None) return;
  Changed(client, growth == tasks::Growth::Finished ? 0 : patience);
  PushTasks(client);
}

void MetaServer::CollectTask(Client& client, const Json& arguments) {
  if (tasks::Collect(m_tables, *client.profile, Text(arguments, "s"), m_utc)) {
    Changed(client);
    PushPlayer(client);
  }
  PushTasks(client);
}

void MetaServer::Reload(Client& client, const Json&) {
  constexpr int admin = 3;
  if (Int(client.profile->package, keys::Rights) < admin) return;
  m_tables = Tables::Load(m_settings.content / "meta");
  Push(client.peer, "cfg", m_tables.cfg);
}

void MetaServer::LeaveMatch(Client& client, const Json&) {
  m_matches.Leave(client.peer);
  Push(client.peer, "battle_leaveMatch", Json::object());
}

void MetaServer::HostIsReady(Client& client, const Json& status) {
  LeaveLobby(client);
  m_matches.Ready(client.peer, Text(status, "sn"));
}
void MetaServer::GuestIsReady(Client& client, const Json& status) {
  LeaveLobby(client);
  m_matches.Join(client.peer, Text(status, "sn"));
}

// Sends the new profile before the reward: the client's reward screen subtracts the reward from it, to know what the
// player had before. The match's end comes last, since the client may start another match as soon as it hears of it.
// If the answer was lost with the connection, the client asks again. Then the player is told again, but not paid again.
void MetaServer::TakeResult(Client& client, const Json& arguments) {
  const std::string room = Text(arguments, "bid");
  const auto played = m_matches.TakeResult(client.peer, *client.profile, room);
  auto& [paid, reward] = client.profile->lastReward;
  if (!played && !room.empty() && room == paid) Push(client.peer, "match_reward", reward);
  if (!played) return;
  paid = room;
  reward = Reward(m_tables, client.profile->package, arguments, *played, m_utc, m_random);
  Changed(client, /*patience=*/0);
  PushPlayer(client);
  Push(client.peer, "match_reward", reward);
  m_matches.End(client.peer);
}

}  // namespace backend
