#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "backend/meta/Matches.h"
#include "backend/meta/Profiles.h"
#include "backend/meta/SocketIoServer.h"
#include "backend/meta/Tables.h"

namespace backend {

struct MetaSettings {
  std::filesystem::path content;   // written by the content build: tables in meta/, pages in remote/
  std::filesystem::path data;      // for the profiles
  std::string account = "player";  // the entry of accounts.json that somebody new gets
  int countdown = 3;               // seconds before a match
  std::uint64_t seed = 1;
};

// The meta server for one machine: sign-in, profiles, purchases, tasks, lobbies and matches over Socket.IO, and pages
// with its status, texts and packages. Players sign in with a bare id, so it is for people who trust each other.
class MetaServer final : public SocketIoServer {
 public:
  explicit MetaServer(MetaSettings settings);  // throws when content or the account is missing, or `data` is in use

  engine::Answer Get(std::string_view target) override;
  void Step(double now, double utc) override;

  void HideBattle(const std::string& room) { m_matches.Hide(room); }  // called when the room has been closed

  // Pushes any event to everybody.
  void Announce(std::string_view name, std::string_view json);

  // What the status page says.
  std::string serverStatus = "ok", versionStatus = "actual", url = "server://meta";
  double maintenanceTime = 0;

 private:
  struct Client {
    int peer;
    std::string user;
    Profile* profile;
    int lobby = 0;
    Json pass = {};   // the player's progress in the season, as the client was told last
    Json store = {};  // the offers, as the client was told last
  };
  using Handler = std::function<void(MetaServer& server, Client& client, const Json& arguments)>;
  using Setter = void (*)(const Tables& tables, Json& package, const Json& wish);
  static const std::map<std::string_view, Handler> Handlers;
  static const std::map<std::string_view, Setter> Setters;

  void Command(int peer, const std::string& name, const Json& arguments) override;
  void Left(int peer) override;
  engine::Answer Status() const;

  void SignIn(int peer, const Json& arguments);
  bool AdmitNewcomer(int peer);
  void PushEverything(Client& client);
  void PushPlayer(Client& client);
  Json Offers(const Client& client) const;
  void PushPass(Client& client);
  void PushTasks(const Client& client);
  bool FinishPurchase(Client& client, const std::string& refusal, int node = 0);
  void Changed(Client& client, double patience = 1) { m_profiles.Changed(*client.profile, m_now, patience); }
  void LeaveLobby(Client& client);

  void StayAlive(Client& client, const Json& arguments);
  void JoinLobby(Client& client, const Json& arguments);
  void StepTutorial(Client& client, const Json& arguments);
  void BuyWeapon(Client& client, const Json& arguments);
  void BuyUpgrade(Client& client, const Json& arguments);
  void BuyOffer(Client& client, const Json& arguments);
  void CountAction(Client& client, const Json& arguments);
  void CollectTask(Client& client, const Json& arguments);
  void Reload(Client& client, const Json& arguments);
  void LeaveMatch(Client& client, const Json& arguments);
  void HostIsReady(Client& client, const Json& arguments);
  void GuestIsReady(Client& client, const Json& arguments);
  void TakeResult(Client& client, const Json& arguments);
  void Ignore(Client&, const Json&) {}  // for commands that this server doesn't need

  const MetaSettings m_settings;
  Tables m_tables;
  Profiles m_profiles;
  engine::Random m_random;
  Matches m_matches;
  std::map<int, Client> m_clients;            // those who have signed in, by peer
  std::map<int, int> m_lobbies;               // number of players, by lobby
  std::map<std::string, double> m_busyUntil;  // by address: AdmitNewcomer adds a second for each new player
  double m_now = 0, m_utc = 0;
  std::int64_t m_day = 0;  // today, as tasks::DayOf counts
};

}  // namespace backend
