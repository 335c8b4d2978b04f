// What ./play does by default.
#include "app/Options.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <set>
#include <vector>

#include "app/Play.h"
#include "app/Points.h"
#include "backend/testing/Process.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/session/match/MatchRecords.h"

namespace {

std::optional<Options> Read(std::vector<const char*> words) {
  std::vector<char*> arguments;
  for (const char* word : words) arguments.push_back(const_cast<char*>(word));
  return ReadOptions(arguments);
}

// As the README says: a person begins as somebody new; a game that plays by itself is "player", and so is whoever tries
// out a mode on their own machine.
TEST(Options, ChooseTheAccount) {
  const std::pair<std::vector<const char*>, std::string> cases[] = {
      {{}, "new"},
      {{"--server", "http://ann:8080"}, "new"},
      {{"--headless"}, "player"},
      {{"--until", "reward"}, "player"},
      {{"--mode", "TeamDeathmatch"}, "player"},
      {{"--server", "http://ann:8080", "--mode", "TeamDeathmatch"}, "new"},
      {{"--mode", "TeamDeathmatch", "--account", "veteran"}, "veteran"},
  };
  for (const auto& [words, account] : cases) {
    const std::optional<Options> options = Read(words);
    EXPECT_EQ(options ? options->account : "", account) << testing::PrintToString(words);
  }
}

// Lets the game find no sound card. The variable is read only once, when the first test has any sound.
[[maybe_unused]] const int noSoundCard = setenv("ALSOFT_DRIVERS", "none", 1);

// Calls Play, then lets signals end this process again, as other tests expect.
bool PlayHere(const Options& options, const std::function<void()>& begun) {
  const bool isFine = Play(options, begun);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, SIG_DFL);
  return isFine;
}

// A screen and a home folder for whoever plays.
struct Desk {
  Desk() {
    unsetenv("WAYLAND_DISPLAY");  // else windows would open there
    setenv("DISPLAY", (":" + display.Hear("", 60)).c_str(), 1);
    setenv("XDG_DATA_HOME", home.Path().c_str(), 1);
    // Lets the game find no desktop. The library that talks to one never frees some memory: the leak check would fail.
    setenv("DBUS_SESSION_BUS_ADDRESS", "none:", 1);
  }
  ~Desk() {
    for (const char* name : {"DISPLAY", "XDG_DATA_HOME", "DBUS_SESSION_BUS_ADDRESS"}) unsetenv(name);
  }
  const engine::TemporaryFolder home;
  // Without "-noreset", it starts anew as a window closes, and the next evening's may then find no display.
  backend::Process display{{"Xvfb", "-displayfd", "1", "-noreset", "-screen", "0", "640x360x24", "-nolisten", "tcp"}};
};

// The game runs in a window, with sound, in real time; and what the player earns is there the next time.
TEST(Play, IsForAPerson) {
  using engine::Engine;
  const Desk desk;
  std::string log;
  engine::Rect safe;
  bool isForFingers = false;
  double passed = 0;
  const auto start = std::chrono::steady_clock::now();
  EXPECT_TRUE(PlayHere(*Read({"--size", "640x320-40"}), [&] {
    engine::Log::Received() += [&](const engine::LogRecord& record) { log += record.text + "\n"; };
    Engine::Current().At(engine::Phase::Send) += [&, isLoaded = FindPoint("signed-in")] {
      const engine::Device& device = engine::Device::Current();
      safe = device.safeArea;
      isForFingers = device.hasTouchScreen && !device.hasKeyboard;
      passed = engine::Clock::RealNow();
      if (isLoaded()) Engine::Current().Quit();
    };
  }));
  EXPECT_LE(passed, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  EXPECT_EQ(std::pair(safe.min.x, safe.size.x), std::pair(40.0f, 560.0f)) << "nothing lies under the notch";
  EXPECT_TRUE(isForFingers) << "a phone has no keys";
  EXPECT_NE(log.find("No sound card"), log.npos) << log;
  EXPECT_TRUE(std::filesystem::exists(desk.home.Path() / "cinderholt/new/server"));
}

TEST(Play, BeginsEachEveningWithOtherOpponents) {
  const Desk desk;
  std::set<std::vector<std::string>> guns;  // of all who fight: of so many that no two battles have the same
  for (int evening = 0; evening < 2; ++evening) {
    PlayHere(*Read({"--account", "veteran", "--mode", "TeamDeathmatch"}), [&] {
      game::Broadcaster::On<game::MatchCreate>() += [&](const game::MatchCreate& battle) {
        guns.insert(battle.CurrentRoomWeapons);
        engine::Engine::Current().Quit();
      };
    });
  }
  EXPECT_EQ(guns.size(), 2u) << testing::PrintToString(guns);
}

TEST(Play, MeetsFriendsWhereItIsTold) {
  using engine::Engine;
  std::string places;
  PlayHere(*Read({"--headless", "--server", "http://127.0.0.1:1/", "--rooms", "enet://127.0.0.1:2"}), [&] {
    Engine::Current().At(engine::Phase::Send) += [&] {
      const auto placeOf = [](const char* name) { return engine::Network::Current().servers.Find(name)->address; };
      places = placeOf("server://meta") + " " + placeOf("server://rooms");
      Engine::Current().Quit();
    };
  });
  EXPECT_EQ(places, "http://127.0.0.1:1/ enet://127.0.0.1:2/");
  EXPECT_THROW(Play(*Read({"--headless", "--server", "http://127.0.0.1:1"})), std::invalid_argument);
}

}  // namespace
