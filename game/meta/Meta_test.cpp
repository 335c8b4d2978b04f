// The signed-in client against the local meta server, and against the reference servers in backend/testing/peers.
#include <gmock/gmock.h>

#include "backend/meta/MetaServer.h"
#include "backend/testing/Process.h"
#include "backend/testing/Ways.h"
#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/AbilityList.h"
#include "game/meta/rewards/DailyTasks.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerError.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/session/match/MatchRecords.h"
#include "game/startup/tasks/InitTasks.h"
#include "tests/TestClient.h"

namespace game {
namespace {

using backend::MetaServer;
using testing::HasSubstr;

// The client connects to a reference server in another process. This class passes all messages on between that server
// and the local meta server.
class PublicServer final : public Server {
 public:
  // The base members start in declaration order, so m_port has its number before the child process
  // gets it as an argument. An empty answer to Hear means the process never got ready, and the
  // constructor throws.
  PublicServer(const std::string& package, std::shared_ptr<MetaServer> rules)
      : m_rules(std::move(rules)), m_process({"node", "backend/testing/peers/server.js", package, m_port}) {
    if (m_process.Hear("ready").empty()) throw std::runtime_error("run tools/install-tests first");
    // From here on the rules tell clients the address of the other process, and whatever they send
    // goes to Emit. The lambda keeps a bare pointer to this object, so the rules must not send
    // once it is gone.
    m_rules->url = "http://127.0.0.1:" + m_port;
    m_rules->send = [this](int, const Packet& packet) { Emit(packet.bytes); };
    // A request of the rules to cut the connection has no effect here.
    m_rules->drop = [](int) {};
  }
  // These three stay empty because the client's socket ends in the other process. What it says
  // there comes in through Step as lines of text.
  void Opened(int) override {}
  void Received(int, const Packet&) override {}
  void Closed(int) override {}
  Answer Get(std::string_view target) override { return m_rules->Get(target); }
  // The rules move on first, then all lines waiting in the pipe are taken. An empty line from Hear
  // ends the loop.
  void Step(double now, double utc) override {
    m_rules->Step(now, utc);
    for (std::string line; !(line = m_process.Hear("", 0.001)).empty();) TakeLine(line);
  }

 private:
  // Passes on what the client said. It's always client number 1: there is only one at a time.
  void TakeLine(const std::string& line) {
    // A line is a name, a space and JSON. Without a space the name is the whole line and the
    // content is empty, so only "connected" still has an effect.
    const std::string name = line.substr(0, line.find(' '));
    const std::optional<Json> content = ParseJson(std::string_view(line).substr(name.size()));
    if (name == "connected") {
      // A client that connects anew gets the same number, so the old session is closed before the
      // next one opens.
      m_rules->Closed(1), m_rules->Opened(1);
      // In Socket.IO's framing "40" is the connect message and "42" an event, so the rules see
      // what a directly connected client would have sent.
      m_rules->Received(1, {Channel::Ordered, "40"});
    } else if (content && content->is_object()) {
      // The line hello {"a":1} becomes 42["hello",{"a":1}]. Content that is no object is dropped.
      m_rules->Received(1, {Channel::Ordered, "42" + Json::array({name, *content}).dump()});
    }
  }
  // The way back: 42["hello",{"a":1}] is said to the process as hello {"a":1}. Only event frames
  // pass, and each must hold a name and a payload, since neither is checked.
  void Emit(const std::string& frame) {
    if (!frame.starts_with("42")) return;
    const Json event = *ParseJson(std::string_view(frame).substr(2));
    m_process.Say(event[0].get<std::string>() + " " + event[1].dump());
  }
  // Must stay above m_process, whose start needs the finished number.
  const std::string m_port = std::to_string(backend::FreePort(SOCK_STREAM));
  std::shared_ptr<MetaServer> m_rules;
  backend::Process m_process;
};

// The parameter picks the server: empty for the local one within this process, otherwise the
// package that the reference server runs. The constructor signs in, so each test begins with a
// client that is ready.
struct MetaTest : testing::TestWithParam<const char*> {
  MetaTest() { Start(); }

  // Also called in the middle of a test, to play a restart. It is a function of its own because
  // ASSERT_TRUE may stand only in functions that return void, not in a constructor. When it fails
  // in mid-test it leaves just this function.
  void Start() {
    // The client goes before its server. Without this reset the new server would be built on the
    // same folder while the old one still exists, because an assignment lets go of the old value
    // last.
    client.reset(), server.reset();
    server = std::make_shared<MetaServer>(
        backend::MetaSettings{.content = "backend/testing/content", .data = data.Path(), .countdown = 0});
    // The cast gives both branches one type. In either case the member server keeps the rules, so
    // tests can reach them behind a PublicServer too.
    client.emplace(IsPublic() ? std::static_pointer_cast<Server>(std::make_shared<PublicServer>(GetParam(), server))
                              : server);
    ASSERT_TRUE(client->SignIn(IsPublic())) << client->scene.Log();
    // Reading the log empties it, so later checks see only their own lines.
    client->scene.Log();
  }
  bool IsPublic() const { return !std::string_view(GetParam()).empty(); }
  bool Until(const std::function<bool()>& holds) { return client->Until(holds, IsPublic()); }
  template <class T> T& Get() { return *TheGame::ioc().getClass<T>(); }

  // Declared first and so destroyed last, after the client and the server that writes into it. It
  // outlives Start, which is how a second server finds what the first one stored.
  const TemporaryFolder data;
  std::shared_ptr<MetaServer> server;
  std::optional<TestClient> client;
};

// Takes one sample from each kind of data that the sign-in brings: profile, configuration,
// abilities, shop, battle pass, tasks and equipment. The expected values belong to the content
// folder given in Start.
TEST_P(MetaTest, EverythingIsThereAfterTheSignIn) {
  IGameModel& model = Model();
  const PlayerState& player = model.Player();
  EXPECT_EQ(player.Name(), "Ann");
  EXPECT_EQ(player.SkinConfiguration().HelmetId, "HelmetM1");
  EXPECT_EQ(player.Resources().Soft, 500);
  EXPECT_EQ(player.PlayerDynamicInfo().Health, 1000);
  EXPECT_EQ(model.GameConfig().weapons.size(), 5u);
  EXPECT_EQ(model.Abilities().Models.at(0).sid, "GrenadeAbility");
  EXPECT_EQ(model.ShopItems().Items.at(0).Bucket.items.at(0).TryParseCoin()->s, 500);
  EXPECT_EQ(model.BattlePass().Uid, "season-1");
  EXPECT_EQ(model.DailyTasks().Tasks.size(), 3u);
  EXPECT_EQ(Get<IPlayerEquipment>().MainWeapons()[0].ServerData.ResourceName(), "S1_Rifle");
  EXPECT_EQ(Get<IBoughtWeaponStorage>().Weapons().size(), 1u) << "no node opens the pistol";
}

TEST_P(MetaTest, AWeaponIsBoughtUpgradedEquippedAndPaintedForGood) {
  IWeaponUpgrades& upgrades = Get<IWeaponUpgrades>();
  IBoughtWeaponStorage& bought = Get<IBoughtWeaponStorage>();
  IPlayerEquipment& equipment = Get<IPlayerEquipment>();
  // The number is a position in the configuration's order, not a node's id. The test holds on to
  // both nodes throughout, so an update has to change them in place.
  const auto node = [&](int number) { return upgrades.WeaponProgress().at(static_cast<std::size_t>(number)); };
  const auto upgrade = node(2), weapon = node(3);
  EXPECT_TRUE(upgrade->CanBePurchased());
  // The weapon hangs on the upgrade: it can be bought only after the upgrade has opened, as the
  // same question shows further down.
  EXPECT_FALSE(weapon->CanBePurchased());

  upgrade->TryRecieveUpgrade();
  ASSERT_TRUE(Until([&] { return upgrade->Opened(); }));
  // The upgrade adds 4 to the damage, from 62 to 66, while Default keeps the value without
  // upgrades.
  EXPECT_EQ(upgrades.WeaponStats()[0].values.Damage, 66);
  EXPECT_EQ(upgrades.WeaponStats()[0].Default.values.Damage, 62);
  EXPECT_TRUE(weapon->CanBePurchased());
  EXPECT_FALSE(equipment.CanEquipWeapon(3));

  weapon->TryBuyWeapon();
  ASSERT_TRUE(Until([&] { return bought.IsPurchased(3); }));
  std::string story;
  // Both handlers write into one text, which therefore checks the order as well: one update of
  // slot 1 first, then the answer. A refusal or a second update would give another text.
  equipment.WeaponUpdated += [&](int slot) { story += "slot " + std::to_string(slot); };
  EXPECT_TRUE(equipment.TryEquipMainWeapon(1, 3, {}, [&](bool isDone) { story += isDone ? " done" : " refused"; }));
  ASSERT_TRUE(Until([&] { return story == "slot 1 done"; })) << story;
  // Sent as a bare command, with the weapon's id and the skin. The lambda below looks at the last
  // weapon of the list, the one just bought, and asks the profile anew each time.
  ClientServerController::Request().Command(ClientServerCommands::player_set_wpnskin, R"({"i":3,"s":"Default"})");
  const auto skin = [&] { return Profile().WeaponList().Weapons.back().Skin; };
  ASSERT_TRUE(Until([&] { return skin() == "Default"; }));

  // A new server and client on the same folder: what is checked from here on must have been
  // stored. The upgrades are fetched again instead of using the reference from before.
  Start();
  // 460 of the 500 coins from the sign-in were spent along the way.
  EXPECT_EQ(Profile().Resources().Soft, 40);
  EXPECT_EQ(Profile().SecondaryWeapon().RemoteConfig.sid, "S2_Machinegun");
  EXPECT_EQ(skin(), "Default");
  EXPECT_EQ(Get<IWeaponUpgrades>().WeaponStats()[0].CurrentUpgrades.size(), 1u);
}

// After a lost connection the client starts the whole game again, in the same process.
TEST_P(MetaTest, TheGameStartsAgainWithinTheProcess) {
  ExecuteOnResetTask().Start();
  EXPECT_EQ(Profile().Id(), "");
  // Taken before the sign-in on purpose: whoever asks this early must hold the same object that
  // later carries the player's progress.
  const IWeaponUpgrades& early = Get<IWeaponUpgrades>();
  Model().StartTheGame();
  EXPECT_TRUE(client->SignIn(IsPublic()));
  EXPECT_TRUE(early.WeaponProgress().at(1)->Bought());
}

// Runs every MetaTest three times: directly, then through each of the two reference packages.
INSTANTIATE_TEST_SUITE_P(Servers, MetaTest, testing::Values("", "socket.io", "socket.io-2"));

// What the server says without being asked.
struct PushTest : MetaTest {
  // The base has signed in before these handlers exist, so the story starts without the events of
  // the sign-in. Each handler adds its text and "; ", which makes number and order of events
  // comparable as one string.
  PushTest() {
    Profile().Restored += [this] { ++profiles; };
    Broadcaster::On<CS_ServerError>() += [this](const CS_ServerError& error) { story += error.Code + "; "; };
    Broadcaster::On<MetaServerDisconnect>() +=
        [this](const MetaServerDisconnect& loss) { story += "lost " + ToText(loss.cause) + "; "; };
    Broadcaster::On<CurrentMatchInfo>() +=
        [this](const CurrentMatchInfo& match) { story += "match " + match.GUID + "; "; };
    Broadcaster::On<ConnectToLobby>() += [this](const ConnectToLobby& lobby) { story += lobby.room + "; "; };
    Broadcaster::On<Maintenance>() += [this](const Maintenance& m) { story += "until " + ToText(m.start) + "; "; };
    // The lambda keeps only the pointer, so pass it string literals.
    const auto note = [this](const char* what) { return [this, what] { story += what; }; };
    Broadcaster::On<WeaponPurchaseSuccess>() += note("weapon; ");
    Broadcaster::On<PurchaseSuccess>() += note("offer; ");
    Broadcaster::On<PlayerUpdatedByServer>() += note("profile; ");
    Broadcaster::On<PlayerInitedByServer>() += note("signed in; ");
    Broadcaster::On<ServerStatusOk>() += note("alive; ");
    client->scene.Log();
  }
  // Forgets the earlier story, sends one message to the client and gives it three frames to work
  // it off. The result is what was raised meanwhile, or empty if nothing was.
  std::string Push(std::string_view name, std::string_view json) {
    story.clear(), server->Announce(name, json), client->scene.Frames(3);
    return story;
  }
  // Reads the file anew on each call, so a test may spoil its copy. The path is relative: tests
  // must run from the project's root folder.
  static Json ProfilePush() { return (*ParseJson(*ReadFile("backend/testing/content/meta/accounts.json")))["player"]; }

  int profiles = 0;
  std::string story;
};
INSTANTIATE_TEST_SUITE_P(Here, PushTest, testing::Values(""));

TEST_P(PushTest, DamagedOnesAreRefusedWholeWithOneLine) {
  // In turn: a member is missing, the body type is -1 for Unknown, a number is a word, and twice
  // the whole is no object. The first three also carry another name, so a profile taken over in
  // part would show as "Eve".
  Json damaged[] = {ProfilePush(), ProfilePush(), ProfilePush(), Json::array(), Json("x")};
  damaged[0].erase("wl");
  damaged[1]["pbi"]["st"] = -1;
  damaged[2]["m"]["h"] = "much";
  for (Json& push : damaged) {
    if (push.is_object()) push["pbi"]["n"] = "Eve";
    EXPECT_EQ(Push("player", push.dump()), "");
    EXPECT_EQ(Profile().Name(), "Ann");
    const std::string log = client->scene.Log();
    // One line even for the array, which lacks every member: reading stops at the first one.
    EXPECT_TRUE(log.starts_with("Error: ") && std::ranges::count(log, '\n') == 1) << log;
  }
  Json good = ProfilePush();
  good["pbi"]["n"] = "Zoë";
  // Too large for 32 bits. The time left must still exceed 4,294,967,296 seconds, so no step
  // between may cut it to an int.
  good["pbi"]["pte"] = 99'999'999'999;
  EXPECT_EQ(Push("player", good.dump()), "profile; ");
  EXPECT_EQ(Profile().Name(), "Zoë");
  EXPECT_GT(Profile().PremiumTimeLeft(), std::int64_t{1} << 32);
}

TEST_P(PushTest, ThousandsAreSpreadOverManyFrames) {
  const std::string profile = ProfilePush().dump();
  for (int i = 0; i < 10'000; ++i) server->Announce("player", profile);
  // Announced last, so its "alive; " marks the end of the queue and also shows that the order is
  // kept.
  server->Announce("status_ok", "{}");
  while (!story.ends_with("alive; ")) {
    const int before = profiles;
    client->scene.Frames();
    // With at most 25 profiles for each call, the 10,000 need at least 400 calls. The exact total
    // at the end shows that none is lost or merged.
    ASSERT_LE(profiles - before, 25);
  }
  EXPECT_EQ(profiles, 10'000);
}

TEST_P(PushTest, EachHasItsEvent) {
  // Message, content and expected story. A known error code is passed on, and a ban also ends the
  // connection; a blank or absent code counts as a loss with 2000. Content of the wrong type, as
  // in weapon_new, raises nothing. All rows use one client, so it has to go on listening after a
  // loss.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"error", R"({"tp":"err_nomoney"})", "err_nomoney; "},
      {"error", R"({"tp":"err_banned"})", "err_banned; lost 2001; "},
      {"error", R"({"tp":" "})", "lost 2000; "},
      {"error", R"({})", "lost 2000; "},
      {"error", R"({"tp":"err_store_notfind_product"})", "err_store_notfind_product; "},
      {"disconnect", "{}", "lost 2003; "},
      {"close", "{}", "lost 2003; "},
      {"match_wait", R"({"r":"m"})", "match m; "},
      {"lobby", R"({"s":"lobby-1"})", "lobby-1; "},
      {"lobby", "{}", "; "},
      {"maintenance", R"({"i":99999999999})", "until 99999999999; "},
      {"weapon_new", R"({"i":"three"})", ""},
      {"shop_success", "{}", "offer; "},
      {"open", "{}", ""},
      {"nobody", "{}", ""},
  };
  for (const auto& [name, json, events] : cases) EXPECT_EQ(Push(name, json), events) << name << json;
  // The first profile raises both events, and the profile is in place before the sign-in is
  // reported.
  EXPECT_EQ(Push("player_init", ProfilePush().dump()), "profile; signed in; ");
}

TEST_P(PushTest, NobodyPlaysWithoutWeaponsAndLevels) {
  // An empty list of tiers and a word in place of a number: both configurations are refused as a
  // whole.
  for (const char* damaged : {R"({"tiers":[]})", R"({"weapons":[{"shoot_speed_modifier":"much"}]})"})
    Push("cfg", damaged);
  EXPECT_EQ(Model().GameConfig().tiers.size(), 2u) << "what was there stays";
  // Emptied by hand, since a push can't do it. The same player_init that signs in elsewhere now
  // ends in a loss, without a profile event.
  Model().GameConfig() = {};
  EXPECT_EQ(Push("player_init", ProfilePush().dump()), "lost 2000; ");
}

TEST_P(PushTest, TheStatusDecidesWhetherItConnects) {
  const auto ask = [&](const char* server, const char* version) {
    // The parameter hides the member of the same name, hence this->.
    this->server->serverStatus = server;
    this->server->versionStatus = version;
    client->Manager->StartCheckServerStatus();
    // Status and log are emptied after the check has started, so the answer holds only what the
    // next 20 frames bring. "Connect to" in the log is the sign that the client went on to
    // connect.
    client->status.clear();
    client->scene.Log();
    client->scene.Frames(20);
    return client->status + (client->scene.Log().find("Connect to") == std::string::npos ? "stays" : "connects");
  };
  server->maintenanceTime = 5;
  EXPECT_EQ(ask("ok", "actual"), "connects");
  EXPECT_EQ(ask("ok", "mustUpdate"), "stays");
  EXPECT_EQ(ask("mended", "actual"), "maintenance 5\nstays");
  // The address stays empty for the remaining cases. It matters only to a client that would
  // connect: a version that must be updated stops before that.
  server->url.clear();
  EXPECT_EQ(ask("ok", "actual"), "lost 2002\nstays");
  EXPECT_EQ(ask("ok", "mustUpdate"), "stays") << "who doesn't connect needs no address";
  // Now there is no server at all to ask. The status shows 2002 as before, but a disconnect with
  // 2005 is raised as well.
  story.clear(), Servers::Set("meta", std::shared_ptr<Server>());
  EXPECT_EQ(ask("ok", "actual"), "lost 2002\nstays");
  EXPECT_EQ(story, "lost 2005; ");
}

}  // namespace
}  // namespace game
