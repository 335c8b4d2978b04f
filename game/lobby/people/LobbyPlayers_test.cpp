// Two real clients in one lobby, each a process of its own, with the servers' program between them.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <list>

#include "tests/TestPrograms.h"

namespace game {
namespace {

struct Way {
  std::string name;
  int delayMs, jitterMs;
  float loss;
  friend void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }
};

// What a client has told since Restart, either of its own character or of the other one.
struct View {
  backend::Process& client;
  std::string whom;  // "me" or "others"
  std::string told = {};
  float way = 0;   // metres walked
  float step = 0;  // the most metres walked in one frame
  float lastWay = 0, x = 0, z = 0;

  void Look() {
    const std::string line = client.Ask(whom);
    float longest = 0;
    const std::size_t at = std::min(line.find("walked"), line.size());
    const char* format = "walked %f m, at most %f a frame, shook %*f, to %f %f";
    if (std::sscanf(line.c_str() + at, format, &lastWay, &longest, &x, &z) != 4) return;
    way += lastWay;
    step = std::max(step, longest);
    told += line + "\n";
  }
  void Restart() { told.clear(), way = step = 0; }
  bool Has(std::string_view words) const { return told.find(words) != told.npos; }
};

struct LobbyPlayers : testing::TestWithParam<Way>, TestPrograms {
  LobbyPlayers() {
    for (backend::BadWay* way : {&firstWay, &secondWay}) {
      way->delayMs = GetParam().delayMs;
      way->jitterMs = GetParam().jitterMs;
      way->loss = GetParam().loss;
    }
  }

  backend::BadWay firstWay{roomPort}, secondWay{roomPort};
};

TEST_P(LobbyPlayers, SeeEachOtherWalkAndWave) {
  backend::Process &ann = AddPlayer(firstWay.port), &bob = AddPlayer(secondWay.port);
  for (backend::Process* client : {&ann, &bob}) ASSERT_NE(client->Hear("lobby 2", 60), "");
  View own{ann, "me"}, seen{bob, "others"}, bobSeen{ann, "others"};
  const auto until = [&](auto holds) {  // waits until `holds` is true, however slow the machine is
    for (int i = 0; i < 300 && !holds(); ++i) {
      Wait(0.1);
      own.Look(), seen.Look();
    }
    EXPECT_TRUE(holds()) << own.told << seen.told;
  };
  const auto agree = [&] { return own.lastWay == 0 && std::hypot(own.x - seen.x, own.z - seen.z) < 0.2f; };
  // Waits until both stand still: a character that arrives too near to another one first steps aside.
  int looksAtRest = 0;
  until([&] {
    bobSeen.Look();
    const bool areBothThere = seen.Has(" in BodyM1") && bobSeen.Has("in Body") && std::hypot(own.x, own.z) > 1;
    looksAtRest = areBothThere && agree() && seen.lastWay == 0 ? looksAtRest + 1 : 0;
    return looksAtRest > 5;
  });
  own.Restart(), seen.Restart();

  ann.Say("hold w");
  until([&] { return own.way > 2; });
  ann.Say("release w");
  ann.Say("wave");
  until([&] { return seen.Has("waved") && agree(); });
  // Metres. If Bob hears late that Ann has stopped, he sees her run on for up to a quarter of a second, at 3.5 metres a
  // second, and come back.
  constexpr float astray = 2 * 0.25f * 3.5f;
  EXPECT_GT(seen.way, own.way * 0.65f) << own.told << seen.told;
  EXPECT_LT(seen.way, own.way * 1.35f + astray) << own.told << seen.told;
  EXPECT_LT(seen.step, 0.3f) << "who was held up for a moment hurries, but doesn't leap\n" << own.told << seen.told;
}

TEST(LobbyCrowd, NobodyBeginsInAnybodyElse) {
  TestPrograms programs;
  std::list<backend::BadWay> ways;  // so slow that each player appears before hearing of the others
  for (int i = 0; i < 4; ++i) {
    backend::BadWay& way = ways.emplace_back(programs.roomPort);
    way.delayMs = 200;
    programs.AddPlayer(way.port);
  }
  for (backend::Process& client : programs.players) ASSERT_NE(client.Hear("lobby 4", 60), "");
  std::vector<View> people;
  for (backend::Process& client : programs.players) people.push_back({client, "me"});
  const auto look = [&] {
    programs.Wait(0.2);
    for (View& person : people) person.Look();
    return std::ranges::all_of(
        people, [](const View& person) { return person.lastWay == 0 && std::hypot(person.x, person.z) > 1; });
  };
  for (int rests = 0, looks = 0; rests < 5 && looks < 300; ++looks) rests = look() ? rests + 1 : 0;
  for (const View& a : people)
    for (const View& b : people) EXPECT_TRUE(&a == &b || std::hypot(a.x - b.x, a.z - b.z) > 1) << a.told << b.told;
}

INSTANTIATE_TEST_SUITE_P(Over, LobbyPlayers, testing::Values(Way{"GoodWay", 1, 0, 0}, Way{"BadWay", 60, 20, 0.05f}),
                         [](const auto& way) { return way.param.name; });

}  // namespace
}  // namespace game
