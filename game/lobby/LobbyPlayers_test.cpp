// Two real clients in one lobby, each a process of its own, with the servers' program between them.
#include <gtest/gtest.h>

#include <thread>

#include "backend/testing/BadWay.h"
#include "tests/TestPrograms.h"

namespace game {
namespace {

struct Way {
  std::string name;
  int delayMs, jitterMs;
  float loss;
  friend void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }
};

struct LobbyPlayers : testing::TestWithParam<Way>, TestPrograms {
  LobbyPlayers() {
    for (backend::BadWay* way : {&firstWay, &secondWay}) {
      way->delayMs = GetParam().delayMs;
      way->jitterMs = GetParam().jitterMs;
      way->loss = GetParam().loss;
    }
  }
  // What a client has seen since the last time.
  static std::string Ask(backend::Process& client, const std::string& whom) {
    client.Say(whom);
    return client.Hear(whom, 60);
  }
  static float Number(const std::string& told, std::string_view behind) {
    const std::size_t at = told.find(behind);
    return at == told.npos ? -1 : std::stof(told.substr(at + behind.size()));
  }

  backend::BadWay firstWay{roomPort}, secondWay{roomPort};
};

TEST_P(LobbyPlayers, SeeEachOtherWalkAndWave) {
  backend::Process &ann = AddPlayer(firstWay.port), &bob = AddPlayer(secondWay.port);
  for (backend::Process* client : {&ann, &bob}) ASSERT_NE(client->Hear("lobby 2", 60), "");
  const auto wait = [](double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); };
  wait(1.5);
  EXPECT_NE(Ask(bob, "others").find("Ann in BodyM1"), std::string::npos);
  Ask(ann, "me");

  ann.Say("hold w");
  wait(1);
  ann.Say("release w");
  ann.Say("wave");
  wait(1);
  const std::string done = Ask(ann, "me"), seen = Ask(bob, "others");
  const float way = Number(done, "walked "), step = Number(done, "at most ");
  EXPECT_GT(way, 1) << done;
  EXPECT_NEAR(Number(seen, "walked "), way, way * 0.35f) << seen;
  EXPECT_LT(Number(seen, "at most "), step * 2) << seen;
  EXPECT_NE(seen.find("waved"), std::string::npos) << seen;
}

INSTANTIATE_TEST_SUITE_P(Over, LobbyPlayers, testing::Values(Way{"GoodWay", 1, 0, 0}, Way{"BadWay", 60, 20, 0.05f}),
                         [](const auto& way) { return way.param.name; });

}  // namespace
}  // namespace game
