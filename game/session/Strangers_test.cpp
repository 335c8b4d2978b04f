// Somebody who only wants others to wait, between real clients and the servers' program.
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/net/SocketIo.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/Game.h"
#include "tests/OtherContent.h"
#include "tests/TestPrograms.h"

namespace game {
namespace {

using backend::Json;
using namespace std::chrono_literals;

// Has a connection to the meta server, and never enters a room.
class Stranger {
 public:
  enum class Habit { Fights, NeverComes, MakesNoRoom };

  explicit Stranger(int metaPort) {
    m_server.Opened += [this] {
      Say("auth_platform", Json{{"tp", "DeviceId"}, {"lg", "eve"}, {"pvr", PhotonRoom()}}.dump());
    };
    m_server.Received += [this](const std::string& name, const std::string& json) {
      if (name == "match_create" && m_habit != Habit::NeverComes)
        Say("battle_ready", Json{{"sn", Json::parse(json).at("rn")}}.dump());
    };
    m_server.Open("ws://127.0.0.1:" + std::to_string(metaPort) + "/socket.io/?EIO=4&transport=websocket");
  }
  void Say(std::string_view what, std::string_view json = "{}") { m_server.Emit(what, json); }

  void Begin(Habit habit) {
    m_habit = habit;
    Say("battle_trystart");
  }
  // Lives for so many seconds of real time.
  void Live(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.02) {
      std::this_thread::sleep_for(20ms);
      m_scene.Frames();
      m_server.Dispatch();
      if (++m_frames % 50 == 0) Insist();
    }
  }

 private:
  void Insist() {
    Say("photon_status");
    if (m_habit == Habit::Fights) return;
    if (m_habit == Habit::MakesNoRoom) Say("battle_leaveMatch");
    Say("battle_trystart");
  }

  TestScene m_scene;
  SocketIo m_server;
  Habit m_habit = Habit::Fights;
  int m_frames = 0;
};

struct StrangersTest : testing::Test, TestPrograms {
  using Habit = Stranger::Habit;

  StrangersTest() : TestPrograms("build/content") {
    for (int i = 0; i < 2; ++i) AddPlayer();
    eve.Live(1);
    eve.Begin(Habit::Fights);
    eve.Live(21);
    eve.Say("battle_result", R"({"mr":"Fail"})");
    eve.Say("battle_leaveMatch");
    for (backend::Process& player : players) EXPECT_NE(player.Hear("lobby 2", 60), "");
  }

  double SecondsUntilTogether() {
    constexpr double Most = 60, Step = 0.25;
    double passed = 0;
    for (backend::Process& player : players) player.Say("play");
    for (; passed < Most && !FightTogether(); passed += Step) eve.Live(Step);
    return passed;
  }

  Stranger eve{metaPort};
};

TEST_F(StrangersTest, CostNewPlayersOnlySeconds) {
  for (const Habit habit : {Habit::NeverComes, Habit::MakesNoRoom}) {
    eve.Begin(habit);
    eve.Live(0.5);
    EXPECT_LT(SecondsUntilTogether(), 20) << (habit == Habit::NeverComes ? "she never came" : "she made no room");
    for (backend::Process& player : players) player.Say("lobby");
    for (backend::Process& player : players) EXPECT_NE(player.Hear("lobby 2", 60), "");
  }
}

}  // namespace
}  // namespace game
