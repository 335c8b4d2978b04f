#include "backend/meta/MetaServer.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/core/Files.h"

namespace backend {

namespace {

using testing::HasSubstr;

// The server alone: commands go in as a client's frames, pushes come out as one text.
struct MetaServerTest : testing::Test {
  MetaServerTest() { Start(); }

  void Start(const std::filesystem::path& content = "backend/testing/content") {
    server.emplace(MetaSettings{.content = content, .data = folder.Path(), .countdown = 1});
    server->send = [this](int peer, const engine::Packet& packet) { Hear(peer, packet.bytes); };
    server->drop = [this](int peer) { story += std::to_string(peer) + " dropped\n"; };
    Wait(0);
  }
  void Hear(int peer, const std::string& frame) {
    pings += frame == "2";
    if (!frame.starts_with("42")) return;
    const Json event = Json::parse(frame.substr(2));
    last[event[0]] = event[1];
    if (event[1].contains("rn")) room = event[1]["rn"];
    const Json& state = Member(event[1], "s");
    story += std::to_string(peer) + " " + event[0].get<std::string>() +
             (event[0] == "match_wait" || event[0] == "lobby" ? " " + state.get<std::string>() : "") +
             (event[0] == "error" ? " " + Text(event[1], "tp") : "") + "\n";
  }
  void Say(int peer, const std::string& name, const Json& arguments = Json::object()) {
    server->Received(peer, {engine::Channel::Ordered, "42" + Json::array({name, arguments}).dump()});
  }
  void Come(int peer, const std::string& name, const std::string& version = "1") {
    server->Opened(peer);
    server->Received(peer, {engine::Channel::Ordered, "40"});
    Say(peer, "auth_platform", {{"tp", "DeviceId"}, {"lg", name}, {"pvr", version}});
  }
  // A player comes whose stored profile has these members.
  void ComeWith(const Json& members) {
    Come(1, "a_"), Say(1, "player_set_name", {{"s", "Ann"}}), server.reset();
    const auto file = folder.Path() / "profiles/10001.json";
    Json profile = Json::parse(*engine::ReadFile(file));
    profile["package"].merge_patch(members);
    engine::WriteFile(file, profile.dump());
    Start(), Come(1, "a_");
  }
  void Wait(double seconds) {
    now += seconds;
    server->Step(now, 1'700'000'000 + now);
  }
  // A copy of the data folder is what a killed server leaves.
  void Kill() {
    const engine::TemporaryFolder killed;
    std::filesystem::copy(folder.Path(), killed.Path(), std::filesystem::copy_options::recursive);
    server.reset(), std::filesystem::remove_all(folder.Path());
    std::filesystem::copy(killed.Path(), folder.Path(), std::filesystem::copy_options::recursive);
  }
  // Names the room that somebody was last asked to make, or to come into.
  Json Here() { return {{"sn", room}}; }
  // Time passes while the first three players go on saying that they are in their room.
  void Stay(int seconds) {
    for (int i = 0; i < seconds; ++i) {
      Wait(1);
      for (const int peer : {1, 2, 3}) Say(peer, "photon_status");
    }
  }
  std::string Story() { return std::exchange(story, {}); }

  const engine::TemporaryFolder folder;
  double now = 0;
  int pings = 0;
  std::string story, room;
  std::map<std::string, Json> last;  // the content of the last push of each name
  std::optional<MetaServer> server;
};

TEST_F(MetaServerTest, SignInSendsTheProfileLast) {
  Come(1, "a_");
  EXPECT_EQ(Story(), "1 auth_ok\n1 cfg\n1 ability\n1 prem_store\n1 battle_pass\n1 daily_quest\n1 player_init\n");
  const Json& player = last["player_init"];
  const Json level = Tables::Load("backend/testing/content/meta").Tier(0);
  for (const char* value : {"health", "armor", "melee_attack", "regeneration"})
    EXPECT_EQ(player["di"][value], level[value]) << value;
  EXPECT_EQ(player["w0"]["d"]["sid"], "S1_Rifle");
  Say(1, "auth_platform", {{"tp", "DeviceId"}, {"lg", "a_"}});
  EXPECT_EQ(Story(), "1 player\n");
  Come(2, "a_");
  EXPECT_THAT(Story(), HasSubstr("1 dropped\n2 auth_ok")) << "the older client of the same player has to go";
}

TEST_F(MetaServerTest, FriendsHaveNamesOfTheirOwn) {
  std::string names;
  for (int peer = 1; peer <= 3; ++peer) {
    Come(peer, "friend " + std::to_string(peer));
    names += last["player_init"]["pbi"]["n"].get<std::string>() + " ";
  }
  EXPECT_EQ(names, "Ann Ann2 Ann3 ");
}

TEST_F(MetaServerTest, PurchasesAreCheckedInOrderAndSurviveAKill) {
  Come(1, "a_"), Story();
  const auto buy = [&](const char* kind, int node) { Say(1, kind, {{"i", node}, {"pi", 0}}); };
  buy("player_set_wpnbuy", 99), buy("player_set_wpnbuy", 30), buy("player_set_wpnbuy", 11);
  EXPECT_EQ(Story(), "1 error err_upg_wpn_none\n1 error err_upg_wpn_none\n1 error err_upg_wpn_none\n");
  buy("player_set_wpnbuy", 10), buy("player_set_wpnbuy", 50);
  EXPECT_EQ(Story(), "1 error err_upg_wpn_have\n1 error err_nolevel\n");
  buy("player_set_wpngrade", 11), buy("player_set_wpnbuy", 30);
  EXPECT_EQ(Story(), "1 player\n1 upgrade_new\n1 player\n1 weapon_new\n");
  EXPECT_EQ(last["upgrade_new"]["i"], 11);
  EXPECT_EQ(last["weapon_new"]["i"], 3);
  EXPECT_EQ(last["player"]["m"]["s"], 500 - 60 - 400);
  EXPECT_EQ(last["player"]["w0"]["d"]["damage"], 66) << "with its upgrade";
  EXPECT_EQ(last["player"]["w0"]["d"]["spread_max_value"], 1.5);
  Say(1, "shop_buy", {{"key", "yesterday"}}), Say(1, "shop_buy", {{"key", "soft_small"}});
  Wait(2), Say(1, "shop_buy", {{"key", "yesterday"}}), Say(1, "shop_buy", {{"key", "soft_small"}});
  EXPECT_EQ(Story(), "1 error err_nomoney\n1 player\n1 shop_success\n1 error err_store_notfind\n1 error err_nomoney\n");

  Kill(), Start(), Come(1, "a_");
  EXPECT_EQ(last["player_init"]["wl"].size(), 3u);
  EXPECT_EQ(last["player_init"]["m"]["s"], 540);
  EXPECT_EQ(last["player_init"]["di"]["battleEffectiveVisual"], 2) << "premium";
}

TEST_F(MetaServerTest, PremiumTimeAddsUpAndPays) {
  ComeWith({{"m", {{"e", 100}, {"s", 0}, {"h", 20}}}});  // the second level, and money for two days of premium
  for (int i = 0; i < 2; ++i) Say(1, "shop_buy", {{"key", "soft_small"}});
  EXPECT_NEAR(last["player"]["pbi"]["pte"].get<double>(), 1'700'000'000 + now + 2 * 86400, 1);
  Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here()), Stay(20);
  Say(1, "battle_result", {{"mr", "Win"}, {"al", {{{"id", "10001"}}}}});
  EXPECT_EQ(last["match_newbot"]["info"]["level"], 2) << "as who fights them";
  const Json& reward = last["match_reward"];
  EXPECT_EQ(reward["t"], 1) << "which the client shows";
  EXPECT_EQ(reward["r"]["s"], 90) << "each level earns more";
  EXPECT_EQ(reward["p"]["s"], 180);
  EXPECT_EQ(reward["bonus_topscoreplayer"], 40) << "twice as much";
  EXPECT_EQ(reward["bonus_win_team_score"], 60) << "of the 180 that he gains";
  EXPECT_EQ(last["player"]["m"]["e"], 100 + reward["p"]["e"].get<int>());
  EXPECT_EQ(last["player"]["di"]["battleEffectiveVisual"], 2);
  Wait(2 * 86400), Come(1, "a_");
  EXPECT_EQ(last["player_init"]["di"]["battleEffectiveVisual"], 1) << "until its time is over";
}

TEST_F(MetaServerTest, AnOfferEndsWhenItWasToEndAlsoAfterARestart) {
  const std::filesystem::path content = folder.Path() / "content", offers = content / "meta/prem_store.json";
  std::filesystem::copy("backend/testing/content", content, std::filesystem::copy_options::recursive);
  Json store = Json::parse(*engine::ReadFile(offers));
  store["items"][0]["time"] = 7200;
  engine::WriteFile(offers, store.dump());
  for (const int hours : {0, 1}) {
    server.reset(), now = 3600 * hours;
    Start(content), Come(1, "a_"), Say(1, "player_set_name", {{"s", "Ann"}});
    EXPECT_EQ(last["prem_store"]["items"][0]["time"], 1'700'007'200) << hours;
  }
}

// The server restarts after each deed, so that none is saved only because of a later one.
TEST_F(MetaServerTest, WhateverOneDoesIsThereAfterARestart) {
  const auto fight = [this] {
    Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here()), Stay(20);
    Say(1, "battle_result", {{"mr", "Win"}});
  };
  const auto collect = [this] {
    const Json tasks = last["daily_quest"]["q"];
    for (const Json& task : tasks) Say(1, "daily_collect", {{"s", task["uid"]}});
  };
  const auto say = [this](const char* command, const Json& arguments) {
    return [this, command, arguments] { Say(1, command, arguments); };
  };
  const std::pair<const char*, std::function<void()>> deeds[] = {
      {"named", say("player_set_name", {{"s", "Zoe"}})},
      {"has other hands", say("player_swap_weapon", {{"w0", 2}, {"w1", 1}})},
      {"painted as he took it", say("player_set_weapon", {{"s", 1}, {"i", 1}, {"sk", "Default"}})},
      {"painted", say("player_set_wpnskin", {{"i", 1}, {"s", ""}})},
      {"upgraded", say("player_set_wpngrade", {{"i", 11}})},
      {"bought", say("shop_buy", {{"key", "mask"}})},
      {"hit somebody", say("player_event", {{"t", 0}, {"d", 5000}})},
      {"rewarded", collect},
      {"fought", fight},
  };
  Come(1, "a_");
  Json before = last["player_init"];
  for (const auto& [name, act] : deeds) {
    const Json tasks = last["daily_quest"];
    act(), Say(1, "player_get");
    EXPECT_TRUE(last["player"] != before || last["daily_quest"]["q"] != tasks["q"]) << name;
    before = last["player"];
    const Json tasksNow = last["daily_quest"]["q"];
    server.reset(), Start(), Come(1, "a_");
    EXPECT_EQ(last["player_init"], before) << name;
    for (std::size_t i = 0; i < tasksNow.size(); ++i)
      EXPECT_EQ(last["daily_quest"]["q"][i]["value"], tasksNow[i]["value"]) << name;
  }
}

TEST_F(MetaServerTest, WhoHasBegunIsNotNewAgain) {
  ComeWith({{"ifi", true}, {"pbi", {{"ts", 0}}}});
  EXPECT_EQ(last["player_init"]["ifi"], true);
  Say(1, "tutor_step", {{"i", 1}});
  EXPECT_EQ(last["player"]["ifi"], false);
}

TEST_F(MetaServerTest, ALobbyIsForEightUntilSomebodyHasGone) {
  const auto enter = [this](int peer) {
    Come(peer, std::to_string(peer)), Say(peer, "lobby_join");
    return last["lobby"]["s"].get<std::string>();
  };
  for (int peer = 1; peer <= 8; ++peer) EXPECT_EQ(enter(peer), "lobby-1");
  EXPECT_EQ(enter(9), "lobby-2");
  Say(8, "lobby_join");
  EXPECT_EQ(last["lobby"]["s"], "lobby-1") << "who only asks again keeps his seat";
  const std::pair<int, std::function<void(int)>> waysOut[] = {
      {1, [this](int peer) { server->Closed(peer); }},
      {2, [this](int host) { Say(host, "battle_trystart"), Wait(1), Wait(1), Say(host, "battle_ready", Here()); }},
      {3, [this](int guest) { Say(guest, "battle_trystart"), Say(guest, "battle_join", Here()); }},
      {4, [this](int peer) { server->Received(peer, engine::Packet{.bytes = "41"}); }},  // says goodbye
  };
  for (const auto& [peer, leave] : waysOut) {
    leave(peer);
    EXPECT_EQ(enter(10 * peer), "lobby-1") << peer;
  }
  for (const int peer : {2, 3}) server->Closed(peer);
  EXPECT_EQ(enter(50), "lobby-2") << "they weren't there any more";
}

TEST_F(MetaServerTest, ABattleIsForEight) {
  std::map<std::string, int> people;  // how many were sent to each match
  for (int peer = 1; peer <= 9; ++peer) {
    Come(peer, std::to_string(peer)), Say(peer, "battle_trystart");
    ++people[last["match_wait"]["r"]];
  }
  std::set<int> counts;
  for (const auto& [match, count] : people) counts.insert(count);
  EXPECT_EQ(counts, (std::set{1, 8}));
}

TEST_F(MetaServerTest, NobodyIsOfferedWhatTheyOwn) {
  Come(1, "a_");
  const auto isOffered = [&] { return last["prem_store"].dump().find("mask") != std::string::npos; };
  EXPECT_TRUE(isOffered());
  Say(1, "shop_buy", {{"key", "mask"}});
  EXPECT_FALSE(isOffered());
  Story();
  Say(1, "shop_buy", {{"key", "mask"}});
  EXPECT_EQ(Story(), "1 error err_store_notfind_product\n");
}

TEST_F(MetaServerTest, PlayersChangeOnlyToWhatTheyOwn) {
  Come(1, "a_");
  Say(1, "player_set_name", {{"s", "Zoë–Änn"}});
  EXPECT_EQ(last["player"]["pbi"]["n"], "Zoë–Ä");
  Say(1, "player_set_skin", {{"shm", "HelmetM1"}, {"sh", "HeadM2"}, {"sb", "BodyM1"}, {"st", 0}});
  EXPECT_EQ(last["player"]["pbi"]["sk"]["mh"], "HeadM1");
  for (const int weapon : {2, 3})
    Say(1, "player_set_weapon", {{"s", 0}, {"i", weapon}});  // refused: 2 is in the other hand, 3 isn't the player's
  Say(1, "player_set_wpnskin", {{"i", 1}, {"s", "Ember"}});
  EXPECT_EQ(last["player"]["w0"]["i"], 1);
  EXPECT_EQ(last["player"]["w0"]["s"], "");
  Say(1, "player_swap_weapon", {{"w0", 2}, {"w1", 1}});
  EXPECT_EQ(last["player"]["w0"]["i"], 2);
  EXPECT_EQ(last["player"]["w1"]["d"]["damage"], 62);
  Say(1, "player_swap_weapon", {{"w0", 2}, {"w1", 2}});
  EXPECT_EQ(last["player"]["w1"]["i"], 1) << "nobody has one gun in both hands";
}

TEST_F(MetaServerTest, TasksGrowAndPayOnce) {
  Come(1, "a_"), Story();
  const std::string uid = last["daily_quest"]["q"][0]["templateId"] == "damage"   ? last["daily_quest"]["q"][0]["uid"]
                          : last["daily_quest"]["q"][1]["templateId"] == "damage" ? last["daily_quest"]["q"][1]["uid"]
                                                                                  : last["daily_quest"]["q"][2]["uid"];
  Say(1, "daily_collect", {{"s", uid}});
  Say(1, "player_event", {{"t", 0}, {"s", 0}, {"d", -50}, {"h", false}});
  EXPECT_EQ(Story(), "1 daily_quest\n");
  Say(1, "player_event", {{"t", 0}, {"s", 0}, {"d", 5000}, {"h", false}});
  Say(1, "daily_collect", {{"s", uid}}), Say(1, "daily_collect", {{"s", uid}});
  EXPECT_EQ(Story(), "1 daily_quest\n1 player\n1 daily_quest\n1 daily_quest\n");
  EXPECT_EQ(last["player"]["m"], Json({{"e", 0}, {"s", 525}, {"h", 12}}));
  const Json tasks = last["daily_quest"]["q"];
  for (const Json& task : tasks) {
    EXPECT_EQ(task["value"], task["templateId"] == "damage" ? 100 : 0) << "no head was hit";
    EXPECT_EQ(task["isFull"], task["templateId"] == "damage");
  }
  server.reset(), Start(), Come(1, "a_"), Story();
  EXPECT_EQ(last["daily_quest"]["q"], tasks) << "also those that are paid";
  const auto passADay = [this] {
    for (int i = 0; i < 86400; i += 20) Wait(20), server->Received(1, {engine::Channel::Ordered, "3"});
    return Story();
  };
  EXPECT_EQ(passADay(), "1 daily_quest\n") << "at midnight, unasked";
  for (const Json& task : last["daily_quest"]["q"]) EXPECT_FALSE(task["collectedReward"]);
  const Json tomorrow = last["daily_quest"];
  server->Step(now, 1'700'000'000), Say(1, "daily_collect", {{"s", ""}});
  EXPECT_EQ(last["daily_quest"]["rt"], tomorrow["rt"]) << "a clock that is set back brings no day again";
  Say(1, "player_event", {{"t", 0}, {"s", 0}, {"d", 5000}, {"h", false}}), Story();
  EXPECT_EQ(passADay(), "1 player\n1 daily_quest\n") << "with the coins that nobody has collected";
}

TEST_F(MetaServerTest, ATaskFinishedJustBeforeAKillIsPaidAtMidnight) {
  Come(1, "a_"), Say(1, "player_event", {{"t", 0}, {"d", 99}}), Say(1, "player_event", {{"t", 0}, {"d", 1}}), Wait(0);
  Kill(), now += 6400;
  Start(), Come(1, "a_");
  EXPECT_EQ(last["player_init"]["m"]["s"], 525);
}

TEST_F(MetaServerTest, AMatchForThreeFromTheFirstWaitToTheReward) {
  Come(1, "a_"), Come(2, "b_"), Come(3, "c_"), Story();
  Say(1, "lobby_join"), Say(2, "lobby_join");
  Say(1, "battle_trystart"), Say(2, "battle_trystart");
  Wait(1);
  EXPECT_EQ(last["match_wait"]["w"], 1) << "second is left";
  Wait(0.5);
  EXPECT_EQ(last["match_wait"]["s"], "Starting") << "a whole one";
  Wait(0.5);
  EXPECT_EQ(Story(),
            "1 lobby lobby-1\n2 lobby lobby-1\n1 match_wait Wait\n2 match_wait Wait\n"
            "1 match_wait Starting\n2 match_wait Starting\n"
            "1 match_wait WaitMaster\n2 match_wait WaitMaster\n1 match_create\n");
  const Json match = last["match_create"];
  EXPECT_NE(match["rn"], last["match_wait"]["r"]) << "a guest who knew it could make that room first";
  EXPECT_NE(match["ut"]["10001"], match["ut"]["10002"]);
  EXPECT_EQ(match["cfg"]["parameters"]["min_player_count"], 4);
  EXPECT_EQ(match["wl"], Json({"S1_Rifle", "S1_Pistol", "S2_Machinegun"})) << "which bots carry";
  EXPECT_EQ(match["aa"], Json::array({"GrenadeAbility"}));
  Say(2, "battle_ready", Here());  // player 2 isn't the host
  Say(1, "battle_ready", Here()), Say(2, "battle_join", Here());
  EXPECT_EQ(Story(),
            "1 match_newbot\n1 match_newbot\n2 match_wait WaitInvite\n2 match_invite\n1 match_wait Game\n2 match_wait "
            "Game\n");
  Say(3, "battle_trystart"), Say(3, "battle_join", Here()), Wait(0.5);
  EXPECT_EQ(Story(), "3 match_wait WaitInvite\n3 match_invite\n3 match_wait Game\n") << "others hear it once a second";
  Wait(0.5);
  EXPECT_EQ(Story(),
            "1 match_newuser\n2 match_newuser\n3 match_newuser\n1 match_delbot\n2 match_delbot\n3 match_delbot\n");
  EXPECT_EQ(last["match_newuser"]["ut"], last["match_invite"]["ut"]) << "everybody knows on which side everybody is";

  Stay(20);
  Json result = Json::parse(R"({"mr":"Win","bsp":{"Kills":"10001","Points":"10001"},
      "al":[{"id":"10001","s":{"Points":100,"Kills":7,"Assists":3,"Deaths":2}},{"id":"10002","s":{"Assists":1}}]})");
  Story();
  Say(1, "battle_result", result);
  Say(1, "battle_result", result);
  EXPECT_EQ(Story(), "1 player\n1 battle_pass\n1 match_reward\n1 match_wait End\n");
  const Json& reward = last["match_reward"];
  EXPECT_EQ(reward["r"], Json::parse(R"({"we":165,"e":165,"s":75,"h":0})"));
  EXPECT_EQ(reward["bonus_win_team_score"], 55) << "of these 165";
  EXPECT_EQ(reward["bonus_topscoreplayer"], 20);
  EXPECT_EQ(reward["total_score"], 100);
  EXPECT_EQ(reward["m"], Json({1, 8}));
  EXPECT_EQ(last["player"]["m"]["e"], 165);
  EXPECT_EQ(last["player"]["w1"]["e"], 165) << "both guns learn";
  EXPECT_EQ(last["player"]["r"], Json::parse(R"({"win":1,"defeat":0,"top_kill":1,"top_score":1,"top_assists":0,
      "min_death":0,"total_kill":7,"total_death":2,"total_score":100,"total_assists":3})"));
  EXPECT_EQ(last["player"]["di"]["level"], 2);
  result["mr"] = "Draw";
  result["bsp"] = {{"Assists", "10002"}, {"Deaths", "10002"}};
  Say(2, "battle_result", result);
  EXPECT_EQ(last["match_reward"]["r"]["e"], 40) << "he neither wins nor leads";
  EXPECT_EQ(last["match_reward"]["m"], Json({2, 4}));
  EXPECT_EQ(last["player"]["r"]["defeat"], 0);
  Say(3, "battle_result", {{"mr", "Fail"}, {"bsp", {{"Kills", "10003"}, {"Deaths", "10003"}}}});
  EXPECT_EQ(last["player"]["r"], Json::parse(R"({"win":0,"defeat":1,"top_kill":0,"top_score":0,"top_assists":0,
      "min_death":1,"total_kill":0,"total_death":0,"total_score":0,"total_assists":0})"))
      << "nobody has the most kills without one";
  Come(4, "d_"), Say(4, "battle_trystart");
  EXPECT_THAT(Story(), HasSubstr("4 match_wait Wait\n")) << "in another match: this one is over";
  Say(1, "battle_leaveMatch"), Say(1, "battle_leaveMatch");
  EXPECT_EQ(Story(), "1 battle_leaveMatch\n1 battle_leaveMatch\n");
}

TEST_F(MetaServerTest, WhoTurnsBackToTheLobbyHearsThatTheSearchIsOver) {
  Come(1, "a_");
  Say(1, "battle_trystart"), Story();
  Say(1, "lobby_join");
  EXPECT_THAT(Story(), HasSubstr("1 battle_leaveMatch\n")) << "the client may hear only now that it waits for a match";
  Say(1, "lobby_join");
  EXPECT_THAT(Story(), Not(HasSubstr("battle_leaveMatch")));
}

TEST_F(MetaServerTest, WhoWantsNoBotsMeetsNobodyWhoDoes) {
  std::set<std::string> matches;
  for (const int peer : {1, 2, 3}) {
    Come(peer, std::to_string(peer));
    Say(peer, "battle_trystart_custom", {{"gt", "TeamDeathmatch"}, {"sc", "BattleScene_Foundry"}, {"b", peer == 1}});
    matches.insert(last["match_wait"]["r"].get<std::string>());
  }
  EXPECT_EQ(matches.size(), 2u);
  for (int second = 0; second < 3; ++second) Wait(1);
  EXPECT_EQ(last["match_create"]["cfg"]["parameters"]["min_player_count"], 2) << "two don't wait for a third one";
  Come(4, "4"), Say(4, "battle_trystart");
  EXPECT_FALSE(matches.contains(last["match_wait"]["r"])) << "nor anybody who names no mode";
}

TEST_F(MetaServerTest, NobodyWaitsForPlayersOfAnotherVersion) {
  Come(1, "a_", "1"), Come(2, "b_", "2"), Come(3, "c_", "1");
  std::map<int, Json> matches;
  for (const int peer : {1, 2, 3}) Say(peer, "battle_trystart"), matches[peer] = last["match_wait"]["r"];
  EXPECT_NE(matches[1], matches[2]) << "whose rooms neither could enter";
  EXPECT_EQ(matches[1], matches[3]);
}

TEST_F(MetaServerTest, AHostThatFailsIsReplacedInANewRoom) {
  Come(1, "a_"), Come(2, "b_"), Come(3, "c_");
  for (const int peer : {1, 2, 3}) Say(peer, "battle_trystart");
  Wait(1), Wait(1);
  const std::string first = last["match_create"]["rn"];
  Story();
  server->Closed(1);
  EXPECT_EQ(Story(), "2 match_wait WaitMaster\n3 match_wait WaitMaster\n2 match_create\n");
  const std::string second = last["match_create"]["rn"];
  EXPECT_NE(second, first);
  EXPECT_THAT(second, testing::MatchesRegex("match-[0-9a-f]{32}")) << "nobody can guess it, and be there first";
  Say(2, "room_enter_error", {{"r", first}});
  EXPECT_EQ(Story(), "") << "an old room's";
}

TEST_F(MetaServerTest, WhoeverIsReadyFirstHosts) {
  Come(1, "a_"), Come(2, "b_"), Come(3, "c_");
  for (const int peer : {1, 2, 3}) Say(peer, "battle_trystart");
  Wait(1), Wait(1);
  const Json first = Here();
  Story();
  Wait(5);
  EXPECT_EQ(Story(), "") << "he may still come";
  Wait(1);
  EXPECT_EQ(Story(), "2 match_wait WaitMaster\n2 match_create\n3 match_wait WaitMaster\n3 match_create\n");
  const Json third = Here();
  EXPECT_EQ(last["match_create"]["rn"], third["sn"]);
  Say(3, "battle_ready", third);
  EXPECT_THAT(Story(), HasSubstr("1 match_wait WaitInvite\n1 match_invite\n2 match_wait WaitInvite\n2 match_invite\n"));
  EXPECT_EQ(last["match_invite"]["rn"], third["sn"]);
  Say(1, "battle_ready", first);
  EXPECT_EQ(Story(), "") << "he is on his way to the other room";
  Say(1, "battle_join", third);
  EXPECT_EQ(Story(), "1 match_wait Game\n");
  // Either command leaves the match.
  for (const int peer : {1, 2, 3}) Say(peer, peer == 2 ? "lobby_join" : "battle_leaveMatch");
  for (const int peer : {1, 2, 3}) Say(peer, "battle_trystart");
  Wait(1), Wait(1);
  EXPECT_THAT(Story(), testing::EndsWith("2 match_create\n")) << "another one is asked first now";
}

TEST_F(MetaServerTest, StrangersDontKeepOthersWaitingForTheirRoom) {
  Come(1, "a_"), Come(2, "b_"), Say(2, "battle_trystart"), Wait(1), Wait(1);
  Say(2, "battle_ready", Here()), Stay(20), Say(2, "battle_result", {{"mr", "Win"}});
  Say(1, "battle_trystart"), Say(2, "battle_trystart"), Wait(1), Wait(1);
  EXPECT_THAT(Story(), testing::EndsWith("2 match_create\n")) << "who has fought before";
}

// Eve says that her room is ready, but has made none. After that her friend does the same.
TEST_F(MetaServerTest, NobodyIsKeptOutOfBattles) {
  enum { Eve = 1, Friend, Ann, Ben };
  const auto fail = [this](int peer) { Say(peer, "room_enter_error", {{"r", Here()["sn"]}}), Say(peer, "lobby_join"); };
  for (const int peer : {Eve, Friend, Ann, Ben}) Come(peer, std::to_string(peer));
  Say(Eve, "battle_trystart"), Wait(1), Wait(1), Say(Eve, "battle_ready", Here());
  for (int i = 0; i < 20; ++i) Wait(1), Say(Eve, "photon_status");
  Say(Eve, "battle_result", {{"mr", "Fail"}}), Say(Eve, "battle_leaveMatch");

  for (const int peer : {Eve, Friend, Ann, Ben}) Say(peer, "battle_trystart");
  Wait(1), Wait(1), Say(Eve, "battle_ready", Here());
  for (const int peer : {Friend, Ann, Ben}) fail(peer);
  Say(Eve, "battle_leaveMatch"), Say(Eve, "battle_trystart"), Story();
  for (const int peer : {Friend, Ann, Ben}) Say(peer, "battle_trystart");
  EXPECT_EQ(Story(), "2 match_wait WaitMaster\n2 match_create\n3 match_wait WaitMaster\n4 match_wait WaitMaster\n")
      << "one of them hosts";
  Say(Friend, "battle_ready", Here()), fail(Ann), Story();
  Say(Ann, "battle_trystart");
  EXPECT_EQ(Story(), "3 match_wait WaitMaster\n3 match_create\n") << "now she trusts nobody";
}

// Bots take the places of all who don't stand in the battle.
TEST_F(MetaServerTest, WhoNeverComesTakesNoPlace) {
  Come(1, "a_"), Come(2, "b_"), Come(3, "c_");
  Say(1, "battle_trystart"), Say(2, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here()), Story();
  Say(3, "battle_trystart"), Stay(5);
  EXPECT_THAT(Story(), Not(HasSubstr("bot\n")));
  Stay(1);
  EXPECT_THAT(Story(), HasSubstr("1 match_newbot\n")) << "for who was there from the beginning";
  Say(3, "battle_join", Here()), Stay(1);
  EXPECT_THAT(Story(), HasSubstr("1 match_delbot\n"));
  Stay(23);
  EXPECT_THAT(Story(), HasSubstr("2 match_wait Destroy\n"));
  Say(2, "battle_join", Here());
  EXPECT_EQ(Story(), "2 match_wait Destroy\n") << "or he would wait there for others";
  Say(2, "battle_trystart");
  EXPECT_EQ(Story(), "2 match_wait Wait\n") << "for another battle";
}

TEST_F(MetaServerTest, ABotGoesAsSoonAsSomebodyStandsInTheBattle) {
  const std::filesystem::path content = folder.Path() / "content";
  std::filesystem::copy("backend/testing/content", content, std::filesystem::copy_options::recursive);
  for (const bool hasTeams : {true, false}) {
    const Json duel{{"gmt", "Duel"}, {"scenes", {"A"}}, {"ordinary", true}, {"heads", 4}, {"teams", hasTeams}};
    engine::WriteFile(content / "meta/modes.json", Json::array({duel}).dump());
    server.reset(), Start(content);
    Come(1, "a_"), Come(2, "b_"), Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here());
    Say(2, "battle_trystart"), Wait(1.5), Wait(1), Story();
    Say(2, "battle_join", Here()), Wait(0.1);
    EXPECT_EQ(Story(), "2 match_wait Game\n1 match_delbot\n2 match_delbot\n") << hasTeams;
  }
}

TEST_F(MetaServerTest, WhoeverLeadsTheRoomIsToldOfAllItsBots) {
  Come(1, "a_"), Come(2, "b_");
  Say(1, "battle_trystart"), Wait(1), Wait(1);
  Say(2, "battle_trystart"), Say(1, "battle_ready", Here()), Say(2, "battle_join", Here());
  EXPECT_THAT(Story(), HasSubstr("Starting\n1 match_wait WaitMaster\n1 match_create\n2 match_wait WaitMaster\n"
                                 "1 match_newbot\n1 match_newbot\n2 match_wait WaitInvite\n"))
      << "as many as are still needed";
  server->Closed(1), Wait(1);
  EXPECT_EQ(Story(), "2 match_newbot\n") << "the place is filled";
  Say(2, "battle_master_chng", Here());
  EXPECT_EQ(Story(), "2 match_newbot\n2 match_newbot\n2 match_newbot\n");
  Come(3, "c_"), Say(3, "battle_trystart"), Say(3, "battle_join", Here()), Wait(1), Story();
  Say(3, "battle_master_chng", Here());
  EXPECT_EQ(Story(), "3 match_delbot\n3 match_newbot\n3 match_newbot\n");
}

TEST_F(MetaServerTest, ARoomThatMayBeGoneTakesNobodyIn) {
  Come(1, "a_"), Come(2, "b_"), Come(3, "c_");
  Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here());
  const std::string room = Here()["sn"];
  Say(2, "battle_trystart"), Say(2, "room_enter_error", {{"r", room}}), Story();
  Say(2, "battle_trystart"), Say(3, "battle_trystart");
  EXPECT_EQ(Story(), "2 match_wait WaitMaster\n2 match_create\n3 match_wait WaitMaster\n") << "in one of his own";
  Say(3, "battle_leaveMatch"), Wait(1), Say(1, "photon_status"), Say(3, "battle_trystart");
  EXPECT_EQ(last["match_invite"]["rn"], room) << "somebody is there";
  Say(2, "battle_leaveMatch"), Say(2, "battle_trystart");
  EXPECT_NE(last["match_wait"]["r"], room) << "whom it has refused tries another one";
  Say(3, "battle_leaveMatch");
  Wait(10);
  Story();
  Say(3, "battle_trystart");
  EXPECT_NE(last["match_wait"]["r"], room) << "who was there is silent";
}

TEST_F(MetaServerTest, OnlyAClosedRoomIsHidden) {
  Come(1, "a_"), Come(2, "b_"), Come(3, "c_"), Come(4, "d_");
  Say(1, "battle_trystart"), Say(2, "battle_trystart"), Wait(1), Wait(1);
  Say(1, "battle_ready", Here()), Say(2, "battle_join", Here());
  const Json room = Here()["sn"];
  Say(2, "battle_master_chng"), Say(2, "battle_room_hide", {{"s", room}}), Say(3, "battle_trystart");
  EXPECT_EQ(last["match_wait"]["r"], room) << "whatever a guest says";
  server->HideBattle(room), Say(4, "battle_trystart");
  EXPECT_NE(last["match_wait"]["r"], room);
}

// A player's game may stand still for long, and go on.
TEST_F(MetaServerTest, WhoWasSilentInABattleHasHisPlaceAgain) {
  Come(1, "a_"), Come(2, "b_");
  Say(1, "battle_trystart"), Say(2, "battle_trystart"), Wait(1), Wait(1);
  Say(1, "battle_ready", Here()), Say(2, "battle_join", Here());
  for (int i = 0; i < 30; ++i) {
    Story();
    Say(2, "photon_status");
    Wait(1);
  }
  Say(1, "photon_status"), Wait(1);
  EXPECT_EQ(Story(), "2 status_ok\n1 status_ok\n1 match_delbot\n2 match_delbot\n") << "the bot in his place goes";
  Say(1, "battle_result", {{"mr", "Win"}});
  EXPECT_THAT(Story(), HasSubstr("1 match_reward\n"));
}

TEST_F(MetaServerTest, WhoComesAndGoesWithoutEndKeepsNobodyElseBusy) {
  Come(1, "a_"), Come(2, "b_"), Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here()), Wait(1);
  for (int second = 0; second < 5; ++second) {
    for (int i = 0; i < 50; ++i) Say(2, "battle_trystart"), Say(2, "battle_leaveMatch");
    Story();
    Wait(1);
    EXPECT_LE(std::ranges::count(Story(), '\n'), 3);
  }
  for (int i = 0; i < 201; ++i) Say(2, "player_get");
  EXPECT_THAT(Story(), testing::EndsWith("2 dropped\n"));
}

TEST_F(MetaServerTest, PeopleAreSharedOutBeforeBots) {
  int blue = 0;
  constexpr int Times = 200;
  for (int i = 0; i < Times; ++i) {
    Come(1, "a_"), Come(2, "b_"), Say(1, "battle_trystart"), Wait(1), Wait(1);
    blue += last["match_create"]["ut"]["10001"] == "blue";
    Say(1, "battle_ready", Here()), Say(2, "battle_trystart");
    ASSERT_NE(last["match_invite"]["ut"]["10001"], last["match_invite"]["ut"]["10002"]);
    server->Closed(1), server->Closed(2);
  }
  EXPECT_NEAR(blue, Times / 2, 35) << "who comes first";
}

// Clients report the scores that the battle's host gives them, and a host may cheat.
TEST_F(MetaServerTest, AScoreThatCantBeCountsForNothing) {
  const struct {
    int seconds, points, kills, deaths;
    bool counts;
  } cases[] = {{1, 0, 0, 0, false},      {19, 100, 5, 5, false},  {30, 32767, 5, 5, false}, {30, 100, 255, 5, false},
               {30, 100, 5, 255, false}, {30, 200, 20, 10, true}, {240, 500, 60, 30, true}};
  Come(1, "a_");
  Story();
  Say(1, "battle_result", {{"mr", "Win"}});
  EXPECT_EQ(Story(), "") << "of a battle that he wasn't in";
  for (const auto& c : cases) {
    Come(1, "a_"), Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here());
    Say(1, "player_get");
    const Json before = last["player"];
    Stay(c.seconds - 2);
    const Json scores = {{"Points", c.points}, {"Kills", c.kills}, {"Assists", 0}, {"Deaths", c.deaths}};
    Say(1, "battle_result", {{"mr", "Win"}, {"al", {{{"id", "10001"}, {"s", scores}}}}});
    EXPECT_EQ(last["match_reward"]["r"]["e"] > 0, c.seconds >= 20) << "for having fought, whatever the host says";
    EXPECT_EQ(last["match_reward"]["total_score"], c.points) << "as in the table of the battle";
    EXPECT_EQ(last["player"]["r"] != before["r"], c.counts);
    server->Closed(1);
  }
}

// The connection was lost in the moment in which the battle ended.
TEST_F(MetaServerTest, WhoComesBackIsPaidOnceForHisLastBattle) {
  enum { Ann = 1, Ben, AnnAgain, AnnOnceMore };
  const auto claim = [this](int peer, const std::string& room) {
    Story();
    Say(peer, "battle_result", {{"bid", room}, {"mr", "Win"}});
    return Story().find("match_reward") != std::string::npos;
  };
  const auto fight = [this](int peer) {
    Say(peer, "battle_trystart"), Wait(1), Wait(1), Say(peer, "battle_ready", Here()), Stay(20);
    return room;
  };
  Come(Ann, "a_"), Come(Ben, "b_");
  const std::string first = fight(Ann);
  Come(AnnAgain, "a_"), Wait(60);
  EXPECT_FALSE(claim(Ben, first)) << "he wasn't there";
  EXPECT_FALSE(claim(AnnAgain, "")) << "of which battle?";
  for (int times = 0; times < 2; ++times) EXPECT_TRUE(claim(AnnAgain, first)) << "the answer may have been lost";
  EXPECT_EQ(last["player"]["r"]["win"], 1) << "but he is paid once";

  const std::string second = fight(AnnAgain);
  EXPECT_TRUE(claim(AnnAgain, second));
  server->Closed(AnnAgain), Come(AnnOnceMore, "a_");
  EXPECT_TRUE(claim(AnnOnceMore, second));
  EXPECT_EQ(last["player"]["r"]["win"], 2);
}

// Both lose the connection at once, and Cleo once more on her way back.
TEST_F(MetaServerTest, WhoComesBackIntoABattleGoesOnThere) {
  enum { Ann = 1, Ben, Cleo };
  const auto come = [this](int peer) { Come(peer, std::to_string(peer)), Say(peer, "battle_trystart"); };
  const auto claim = [this](int peer, int points) {
    const Json own = {{"id", "1000" + std::to_string(peer)}, {"s", {{"Points", points}}}};
    Say(peer, "battle_result", {{"mr", "Win"}, {"al", {own}}});
    return last["player"]["r"]["win"] == 1;
  };
  come(Ann), Wait(1), Wait(1), Say(Ann, "battle_ready", Here());
  const Json here = Here();
  for (const int peer : {Ben, Cleo}) come(peer), Say(peer, "battle_join", here);
  const auto teams = [this] { return last["match_invite"]["ut"].get<std::map<std::string, std::string>>(); };
  const auto before = teams();
  for (int times = 0; times < 10; ++times) {
    Stay(10);
    Say(Ben, "battle_leaveMatch");  // as a client does that has lost only the room
    for (const int peer : {Ben, Cleo}) server->Closed(peer);
    Stay(5), come(Cleo), server->Closed(Cleo);
    for (const int peer : {Cleo, Ben}) come(peer), Say(peer, "battle_join", here);
    ASSERT_EQ(teams(), before) << "else their points would count for the others";
  }
  EXPECT_TRUE(claim(Ben, 1000)) << "which he had before";
  EXPECT_FALSE(claim(Cleo, 1200)) << "nobody scores while they are away";
}

TEST_F(MetaServerTest, WhoComesBackFromTheLobbyMakesTheSidesEqual) {
  const auto come = [this](int peer) { Say(peer, "battle_trystart"), Say(peer, "battle_join", Here()); };
  for (const int peer : {1, 2, 3, 4}) Come(peer, std::to_string(peer));
  Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here());
  come(2), come(3);
  Say(3, "lobby_join"), come(4), come(3);
  const auto teams = last["match_invite"]["ut"].get<std::map<std::string, std::string>>();
  EXPECT_EQ(std::ranges::count(teams, "red", [](const auto& player) { return player.second; }), 2);
}

// A client names the mode that it was started with only once.
TEST_F(MetaServerTest, WhoComesBackIntoABattleNeedntNameItsMode) {
  const Json wish = {{"gt", "TeamDeathmatch"}, {"sc", "BattleScene_Foundry"}, {"b", true}};
  for (const int peer : {1, 2}) Come(peer, std::to_string(peer)), Say(peer, "battle_trystart_custom", wish);
  Wait(1), Wait(1), Say(1, "battle_ready", Here()), Say(2, "battle_join", Here());
  const Json here = room;
  Say(2, "lobby_join"), Say(2, "battle_trystart"), Say(2, "battle_join", Here());
  EXPECT_EQ(last["match_wait"]["r"], here);
  server->Closed(2), Come(3, "2"), Say(3, "battle_trystart");
  EXPECT_EQ(last["match_wait"]["r"], here);
}

// Each mode comes in turn, also when somebody plays one battle an evening on a server of their own.
TEST_F(MetaServerTest, EverybodyComesToKnowAllModes) {
  const std::filesystem::path content = folder.Path() / "content";
  std::filesystem::copy("backend/testing/content", content, std::filesystem::copy_options::recursive);
  Json modes;
  for (const char* name : {"Duel", "Hunt", "Race"})
    modes.push_back({{"gmt", name}, {"scenes", {"A", "B"}}, {"ordinary", true}, {"forPeople", name[0] == 'H'}});
  engine::WriteFile(content / "meta/modes.json", modes.dump());
  std::string played;
  const auto play = [&] {
    Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here()), Stay(20);
    Say(1, "battle_result", {{"mr", "Win"}}), Say(1, "battle_leaveMatch");
    played += Text(last["match_wait"], "gmt") + " " + Text(last["match_wait"], "sn") + ", ";
  };
  for (int evening = 0; evening < 5; ++evening) server.reset(), Start(content), Come(1, "a_"), play();
  EXPECT_EQ(std::exchange(played, ""), "Duel A, Race A, Duel B, Race B, Duel A, ");
  Come(2, "b_"), play(), play(), play();
  EXPECT_EQ(played, "Race B, Duel A, Hunt A, ") << "which is nothing for who is alone";
  std::set<std::string> matches;
  for (const auto& [peer, mode, scene] : {std::tuple(3, "Duel", "A"), {4, "Duel", "B"}, {5, "Race", "A"}}) {
    Come(peer, std::to_string(peer));
    Say(peer, "battle_trystart_custom", {{"gt", mode}, {"sc", scene}, {"b", true}});
    matches.insert(last["match_wait"]["r"].get<std::string>());
  }
  EXPECT_EQ(matches.size(), 3u) << "who names one meets only who names the same";
}

TEST_F(MetaServerTest, ClothesThatOneWinsFit) {
  const std::filesystem::path content = folder.Path() / "content";
  std::filesystem::copy("backend/testing/content", content, std::filesystem::copy_options::recursive);
  Json cfg = Json::parse(*engine::ReadFile(content / "meta/cfg.json"));
  Json gifts;
  for (int id = 101; id < 150; ++id) {
    cfg["skin_items"].push_back({{"id", id}, {"sid", "HelmetF" + std::to_string(id)}, {"gt", 1}});
    cfg["skin_items"].push_back({{"id", 100 + id}, {"sid", "HelmetM" + std::to_string(id)}, {"gt", 0}});
    gifts.push_back({{"type_id", 1}, {"value", std::to_string(100 + id) + ":0"}});
  }
  const Json pass = {{"uid", "spring"}, {"steps", {{{"scoreNeed", 2000}, {"premReward", {{"items", gifts}}}}}}};
  engine::WriteFile(content / "meta/cfg.json", cfg.dump());
  engine::WriteFile(content / "meta/battle_pass.json", pass.dump());
  server.reset(), Start(content), Come(1, "a_");
  for (int battle = 0; battle < 2; ++battle) {
    Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here()), Stay(20);
    Say(1, "battle_result", {{"mr", "Win"}}), Say(1, "battle_leaveMatch");
  }
  const Json& won = last["match_reward"]["skin"];
  EXPECT_EQ(won["sk_items"], Json::array()) << "he is a man, and men's are what the pass is to give";
  for (const auto& [kind, looks] : won.items()) {
    for (const Json& look : looks) EXPECT_TRUE(Contains(last["player"]["di"][kind], look)) << "and has it: " << won;
  }
  EXPECT_EQ(won["sk_head"].size() + won["sk_wpns"].size() + won["sk_avatar"].size(), 1u) << won;
  EXPECT_EQ(won.dump().find("[1]"), std::string::npos) << "he has the first of each: " << won;
}

TEST_F(MetaServerTest, ARewardTellsAllThatABattleBroughtAlsoFromThePass) {
  const std::filesystem::path content = folder.Path() / "content";
  std::filesystem::copy("backend/testing/content", content, std::filesystem::copy_options::recursive);
  Json cfg = Json::parse(*engine::ReadFile(content / "meta/cfg.json"));
  for (const int body : {0, 1}) cfg["skin_items"].push_back({{"id", 2 + 100 * body}, {"sid", "Mask"}, {"gt", body}});
  engine::WriteFile(content / "meta/cfg.json", cfg.dump());
  engine::WriteFile(content / "meta/battle_pass.json", R"({"uid": "spring", "steps": [
    {"scoreNeed": 100, "reward": {"items": [{"type_id": 0, "value": "s:100"}]},
                       "premReward": {"items": [{"type_id": 0, "value": "h:5"}]}},
    {"scoreNeed": 200, "reward": {"items": [{"type_id": 1, "value": "2:0"}, {"type_id": 1, "value": "102:0"}]}}]})");
  ComeWith({{"bp", {{"uid", "spring"}, {"sc", 0}, {"pr", true}}}});
  server.reset(), Start(content), Come(1, "a_");
  Json before = last["player_init"];
  std::string gifts;
  for (int battle = 0; battle < 2; ++battle) {
    Say(1, "battle_trystart"), Wait(1), Wait(1), Say(1, "battle_ready", Here()), Stay(20);
    Say(1, "battle_result", {{"mr", "Fail"}, {"al", {{{"id", "10001"}, {"s", {{"Points", 100}}}}}}});
    Say(1, "battle_leaveMatch");
    const Json &after = last["player"], &reward = last["match_reward"];
    for (const char* coin : {"e", "s", "h"})
      EXPECT_EQ(Int(before["m"], coin) + Int(reward["r"], coin), Int(after["m"], coin)) << coin << " of " << battle;
    gifts += reward["r"]["s"].dump() + " " + reward["r"]["h"].dump() + " " + reward["skin"]["sk_items"].dump() + ", ";
    before = after;
  }
  EXPECT_EQ(gifts, "150 5 [], 60 0 [2], ") << "of the clothes for both bodies he sees his own";
}

TEST_F(MetaServerTest, AModeIsPlayedOnItsOwnMaps) {
  Come(1, "a_"), Story();
  for (const char* scene : {"BattleScene_Viaduct", "LobbyScene_Network_Scene", ""}) {
    Say(1, "battle_trystart_custom", {{"sc", scene}, {"gt", "TeamDeathmatch"}, {"b", true}});
  }
  EXPECT_EQ(Story(), "");
  Say(1, "battle_trystart_custom", {{"sc", "BattleScene_Foundry"}, {"gt", "TeamDeathmatch"}, {"b", true}});
  EXPECT_EQ(Story(), "1 match_wait Wait\n");
  Say(1, "battle_leaveMatch");
  Say(1, "battle_trystart_custom", {{"sc", "BattleScene_Foundry"}, {"gt", "Test"}, {"b", true}});
  Wait(1), Wait(1), Say(1, "battle_ready", Here());
  EXPECT_THAT(Story(), Not(HasSubstr("newbot"))) << "it is for one, and he is there";
}

TEST_F(MetaServerTest, NewPlayersCostTheSameHoweverManyThereAre) {
  server->send = [](int, const engine::Packet&) {};
  const auto come = [&](int from, int to) {
    const std::clock_t start = std::clock();
    for (int peer = from; peer < to; ++peer) {
      Come(peer, "new " + std::to_string(peer));
      Wait(0.01);
      server->Closed(peer);
    }
    return static_cast<double>(std::clock() - start);
  };
  const double first = come(1, 200);
  come(200, 9800);
  EXPECT_LT(come(9800, 10'000), 3 * first);
}

TEST_F(MetaServerTest, ASchoolMayComeAtOnceButNobodyMakesUpPlayersForEver) {
  server->addressOf = [](int peer) { return peer < 1000 ? "school" : "home"; };
  const auto refused = [&](int from, int count) {
    int refusals = 0;
    for (int peer = from; peer < from + count; ++peer) {
      Story();
      Come(peer, "new " + std::to_string(peer));
      refusals += Story().starts_with(std::to_string(peer) + " error");
    }
    return refusals;
  };
  EXPECT_EQ(refused(1, 300), 0);
  EXPECT_EQ(refused(301, 50), 50);
  EXPECT_EQ(refused(1000, 50), 0);
  Wait(10);
  EXPECT_EQ(refused(401, 50), 40);
  Come(500, "new 1");
  EXPECT_THAT(Story(), HasSubstr("500 auth_ok")) << "who isn't new";
}

TEST_F(MetaServerTest, ADamagedProfileIsKeptAndAFullDiskTriedAgain) {
  Come(1, "a_"), Come(2, "b_");
  Say(1, "player_set_avatar"), Say(2, "player_set_avatar");
  const auto file = folder.Path() / "profiles/10001.json";
  std::filesystem::create_directories(file.string() + ".new");  // a folder stands where the file is to be written
  Wait(2);
  EXPECT_FALSE(std::filesystem::exists(file));
  std::filesystem::remove(file.string() + ".new");
  Wait(11);
  EXPECT_TRUE(std::filesystem::exists(file));
  server.reset();
  engine::WriteFile(file, "{");
  Start();
  Come(1, "a_");
  EXPECT_EQ(last["player_init"]["id"], "10003");
  EXPECT_TRUE(std::filesystem::exists(file.string() + ".broken"));
}

TEST_F(MetaServerTest, TwoServersNeverShareTheirPlayers) {
  const auto startOther = [&] { MetaServer({.content = "backend/testing/content", .data = folder.Path()}); };
  EXPECT_THROW(startOther(), std::runtime_error);
  server.reset();
  EXPECT_NO_THROW(startOther());
}

// Somebody may have edited the profile by hand, and kept the old one beside it.
TEST_F(MetaServerTest, AProfileWithWrongMembersLetsItsPlayerIn) {
  Come(1, "a_"), Say(1, "player_set_name", {{"s", "Zoë"}}), server.reset();
  const auto folderOfAll = folder.Path() / "profiles", file = folderOfAll / "10001.json";
  Json profile = Json::parse(*engine::ReadFile(file));
  engine::WriteFile(folderOfAll / "10001 old.json", profile.dump());
  Json& package = profile["package"];
  package["pbi"]["n"] = "Ann";
  package["pbi"]["sk"] = 7;
  package["m"] = "none";
  package["di"]["sk_head"] = Json::object();
  package.erase("r");
  engine::WriteFile(file, profile.dump());
  Start(), Come(1, "a_"), Say(1, "player_set_wpngrade", {{"i", 11}});
  EXPECT_EQ(last["player"]["pbi"]["n"], "Ann");
  EXPECT_EQ(last["player"]["m"]["s"], 440);
  EXPECT_EQ(last["player"]["r"]["win"], 0);
}

TEST_F(MetaServerTest, AnOlderProfileGetsWhatItLacks) {
  Come(1, "a_"), Say(1, "player_set_avatar"), server.reset();
  const Json whole = last["player_init"];
  const auto file = folder.Path() / "profiles/10001.json";
  Json profile = Json::parse(*engine::ReadFile(file));
  for (Json& part : profile["package"])
    if (part.is_object()) part.clear();
  engine::WriteFile(file, profile.dump());
  Start(), Come(1, "a_");
  EXPECT_EQ(Json::diff(whole, last["player_init"]), Json::array());
}

TEST_F(MetaServerTest, PagesStayInsideTheirFolder) {
  EXPECT_THAT(server->Get("/status/prod/1.0").body, HasSubstr(R"("serverStatus":"ok")"));
  EXPECT_THAT(server->Get("/status/prod/1.0").body, HasSubstr(R"("supportedLanguages":["en"])"));
  EXPECT_EQ(server->Get("/locales/en.json?v=1").status, 200);
  EXPECT_EQ(server->Get("/locales/xx.json").status, 404);
  EXPECT_EQ(server->Get("/../meta/cfg.json").status, 404);
  EXPECT_EQ(server->Get("//etc/hostname").status, 404);
  EXPECT_EQ(server->Get("/locales").status, 404);
}

TEST_F(MetaServerTest, SilentAndUnreadableClients) {
  Come(1, "a_");
  Story();
  testing::internal::CaptureStderr();
  for (const char* frame : {"", "42", "42{}", "42[]", "42[5]", "42[\"player_get\",7]", "42[\"nobody\",{}]", "9", "4"}) {
    server->Received(1, {engine::Channel::Ordered, frame});
  }
  EXPECT_EQ(Story(), "1 player\n");
  for (int i = 0; i < 100; ++i) Say(1, "\nall is fine");
  EXPECT_EQ(std::ranges::count(testing::internal::GetCapturedStderr(), '\n'), 10) << "or the log would fill the disk";
  for (int i = 0; i < 60; ++i) Wait(1);
  EXPECT_EQ(pings, 2);
  Wait(26);
  EXPECT_EQ(Story(), "1 dropped\n");
}

}  // namespace

}  // namespace backend
