// Whole battles of bots alone, as fast as they go: ./bench battle [BATTLES [MODE ...]]. Tells for each mode whether it is fair
// and quick, beside what is wanted. `./bench bots` tells whether the bots behave.
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <map>
#include <string>
#include <thread>

#include "backend/testing/Process.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/testing/TestPeer.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/MapInfoContainer.h"
#include "tests/BattleWatch.h"
#include "tests/ShortBattles.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

template <class T> Ref<T> Controller() { return ControllersManager::Instance().GetController<T>(); }

// Battles go round the maps that offer the mode, in the container's order: with three such maps,
// number 4 takes index 1, the second.
std::string FindScene(GameModeType mode, int number) {
  std::vector<std::string> scenes;
  for (const auto& map : Resources::Load<MapInfoContainer>("Data/MapInfoContainer")->maps) {
    if (std::ranges::count(map.avaliableModes, mode) > 0) scenes.push_back(map.projectScene);
  }
  return scenes.at(static_cast<std::size_t>(number) % scenes.size());
}

// std::clock() counts the processor time of this process, not the time on the wall, so battles
// that run beside this one in other processes don't lengthen its frames by taking turns.
double Milliseconds(std::clock_t since) { return 1000.0 * double(std::clock() - since) / CLOCKS_PER_SEC; }

// Eight bots, and a player who is out of the world. The number chooses the map, the bots' level and all chances.
class Battle {
 public:
  Battle(GameModeType mode, int number) : m_mode(mode), m_number(number) {
    constexpr const char* Accounts[] = {"veteran", "player"};
    // Nine heads are the eight bots and the player himself; hasBegun in Start() waits for those
    // eight bots.
    const auto eightBots = [](backend::Json& mode) { mode["heads"] = 9; };
    // Moves the shared generator on by one draw per number, so battle 3 begins three draws further
    // than battle 0, while the same number begins at the same point again.
    for (int i = 0; i < number; ++i) Random::Shared().Below(2);
    // Even numbers play as "veteran" and odd ones as "player". The seed is number + 1, so battle 0
    // gets 1. Both servers must be set before Start() starts the game.
    Servers::Set("meta", std::make_shared<backend::MetaServer>(
                             backend::MetaSettings{.content = OtherModes(m_folder.Path(), eightBots),
                                                   .data = m_folder.Path() / "data",
                                                   .account = Accounts[number % 2],
                                                   .seed = static_cast<std::uint64_t>(number) + 1}));
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  }

  // Goes from the lobby into a custom battle with bots. Each of the two waits gives up after 60,
  // and then the result is false and Play() must not be called.
  bool Start() {
    m_game.Start();
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(RoomType::Lobby); }, 60)) return false;
    m_game.scene.Run(2);
    m_game.Matches().TryStartCustom(FindScene(m_mode, m_number), std::string(EnumName(m_mode)), /*enableBot=*/true);
    // The controller may not exist yet, so it is tested first. The battle counts as begun only
    // when all bots are there too, or the record would start with a half-empty map.
    const auto hasBegun = [] {
      const auto mode = Controller<IBattleModeController>();
      return mode && mode->IsStartBattle() && Scenes::FindAll<BotController>().size() >= 8;
    };
    if (!m_game.scene.RunUntil(hasBegun, 60)) return false;
    m_game.scene.Run(1);
    StepAside();
    return true;
  }

  // Runs the battle to its end and measures it on the way. A second client joins the room only to
  // count the bytes that a client is sent.
  BattleRecord Play() {
    BattleWatch watch;
    TestPeer guest;
    guest.Enter(Enter::Join, Room::Current().Name(), "Eve");
    m_game.scene.Run(1);
    guest.HeardBytes();  // all that is there already
    std::vector<double> frames;
    // Taken straight after the counter is emptied, so that the bytes and the seconds they are
    // divided by cover the same span.
    const double start = Clock::Now();
    while (!IsOver()) {
      const std::clock_t before = std::clock();
      m_game.scene.Frames();
      frames.push_back(Milliseconds(before));
      // The frame just run may have ended the battle, so this is asked again before the watch
      // looks at it.
      if (!IsOver()) watch.Look();
    }
    frames.pop_back();  // opens the end's screen
    BattleRecord record = watch.Finish();
    record.bytesPerSecond = static_cast<float>(double(guest.HeardBytes()) / (Clock::Now() - start));
    std::ranges::sort(frames);
    // The middle one after sorting, so a few slow frames don't move it; of 1000 frames it is index
    // 500. The slowest is the last.
    record.frame = static_cast<float>(frames[frames.size() / 2]);
    record.slowestFrame = static_cast<float>(frames.back());
    if (const std::string errors = m_game.scene.Errors(); !errors.empty()) record.errors = errors.substr(0, 300);
    return record;
  }

  std::string Log() { return m_game.scene.Log(); }

 private:
  // A missing controller counts as the end too, so the loop in Play() also stops when the battle's
  // scene is gone.
  static bool IsOver() {
    const auto mode = Controller<IBattleModeController>();
    return !mode || mode->IsEndBattle();
  }
  // Lifts the player 1000 up and switches his object off, so that the bots fight only each other.
  static void StepAside() {
    SceneObject& me = Controller<IGamePlayerController>()->Object();
    me.SetPosition({0, 1000, 0});
    me.SetActive(false);
  }

  const GameModeType m_mode;
  const int m_number;
  // Declared before m_game and so destroyed after it: the game never outlives the folder that the
  // servers were given.
  const TemporaryFolder m_folder;
  TestGame m_game;
};

// All battles of a mode.
class Table {
 public:
  void Add(const BattleRecord& battle) { m_battles.push_back(battle); }
  // Needs at least one battle, because the shares and means divide by their number. main() plays
  // at least one for each mode.
  void Print(std::string_view mode, bool isSame) const {
    std::printf("\n%.*s, %zu battles of %.0f s, %.0f deaths each\n", int(mode.size()), mode.data(), m_battles.size(),
                Mean(&BattleRecord::length), double(Deaths().size()) / double(m_battles.size()));
    // Deathmatch has no teams to compare. Draws stay in the total of the blue share: 4 blue wins
    // and 2 draws in 10 battles give 40 %, which is marked although red won no more.
    if (mode != "Deathmatch")
      Row("won by blue", 100 * Share([](const auto& b) { return b.winner == "blue"; }), "%", 45, 55);
    if (mode != "Deathmatch") Row("draws", 100 * Share([](const auto& b) { return b.winner.empty(); }), "%", 0, 10);
    Row("open until the last fifth", 100 * Share([](const auto& b) { return b.wasOpen; }), "%", 50, 100);
    Row("the lead changed in it", 100 * Share([](const auto& b) { return b.ledSince >= 0.8f; }), "%", 0, 100);
    PrintDeaths();
    // The middle of the battles' own middle frames, while the next row takes the single worst
    // frame of all battles.
    Row("a frame", Middle(Values(&BattleRecord::frame)), "ms", 0, 1);
    Row("the slowest frame", std::ranges::max(Values(&BattleRecord::slowestFrame)), "ms", 0, 4);
    Row("to each client", Mean(&BattleRecord::bytesPerSecond) / 1000, "KB/s", 0, 3);
    // The bool becomes 1 or 0, and only 1 lies within 1 to 1.
    Row("the same again", isSame, "", 1, 1);
    for (const BattleRecord& battle : m_battles)
      if (!battle.errors.empty()) std::printf("  %s\n", battle.errors.c_str());
  }
  const std::vector<BattleRecord>& Battles() const { return m_battles; }

  // Both bounds belong to the wanted range. The arrow is all that a bad value causes: main()
  // returns 0 regardless. Public, because PrintGuns() prints its rows with it.
  static void Row(const std::string& what, double value, const char* unit, double least, double most) {
    const bool isGood = value >= least && value <= most;
    std::printf("  %-28s %8.2f %-5s %6g to %-6g%s\n", what.c_str(), value, unit, least, most, isGood ? "" : "  <--");
  }

 private:
  // Sorts its own copy. Of an even count it takes the upper of the two middle values, so 1, 2, 3,
  // 4 give 3; of none it gives 0.
  static double Middle(std::vector<double> values) {
    if (values.empty()) return 0;
    std::ranges::sort(values);
    return values[values.size() / 2];
  }
  std::vector<double> Values(float BattleRecord::*value) const {
    std::vector<double> values;
    for (const BattleRecord& battle : m_battles) values.push_back(battle.*value);
    return values;
  }
  double Mean(float BattleRecord::*value) const {
    double sum = 0;
    for (const double each : Values(value)) sum += each;
    return sum / double(m_battles.size());
  }
  // A fraction from 0 to 1; the callers multiply it by 100.
  double Share(auto&& holds) const {
    return double(std::ranges::count_if(m_battles, holds)) / double(m_battles.size());
  }
  std::vector<BattleRecord::Death> Deaths() const {
    std::vector<BattleRecord::Death> deaths;
    for (const BattleRecord& battle : m_battles)
      deaths.insert(deaths.end(), battle.deaths.begin(), battle.deaths.end());
    return deaths;
  }
  void PrintDeaths() const {
    std::vector<double> seconds;
    std::map<std::string, std::map<std::string, int>> maps;  // by their squares
    for (const BattleRecord::Death& death : Deaths()) {
      seconds.push_back(death.seconds);
      // The text before the first space names the map, and the whole text is the place within it.
      // Without a space, find() gives npos and the whole text serves as both.
      ++maps[death.place.substr(0, death.place.find(' '))][death.place];
    }
    Row("time to kill", Middle(seconds), "s", 0.8, 2.5);
    for (const auto& [map, places] : maps) {
      int all = 0;
      for (const auto& [place, count] : places) all += count;
      // Only the deadliest place of each map gets a row. If it saw 3 of the map's 20 deaths, that
      // is 15 %, above the wanted 12.
      const auto worst = std::ranges::max_element(places, {}, [](const auto& place) { return place.second; });
      Row("deaths at " + worst->first, 100.0 * worst->second / all, "%", 0, 12);
    }
  }

  std::vector<BattleRecord> m_battles;
};

// Guns of a level are those whose names begin alike: "S1_".
void PrintGuns(const std::vector<BattleRecord>& battles) {
  std::map<std::string, std::map<std::string, BattleRecord::Gun>> levels;
  for (const BattleRecord& battle : battles) {
    for (const BattleRecord::Gun& gun : battle.guns) {
      // Damage and seconds are added up separately and divided later, so a battle in which the gun
      // was used for long weighs more than one where it hardly appeared.
      BattleRecord::Gun& sum = levels[gun.name.substr(0, 2)][gun.name];
      sum.damage += gun.damage, sum.seconds += gun.seconds;
    }
  }
  std::puts("\nDamage a second with somebody in sight, against the level's average");
  for (const auto& [level, guns] : levels) {
    double average = 0;
    // Each gun counts the same, however long it was used. Rates of 30 and 50 average 40, so the
    // rows show 75 % and 125 %, both outside 85 to 115.
    for (const auto& [name, gun] : guns) average += gun.damage / gun.seconds / double(guns.size());
    for (const auto& [name, gun] : guns) {
      const std::string row = name + " (" + std::to_string(int(gun.damage / gun.seconds)) + ")";
      Table::Row(row, 100 * gun.damage / gun.seconds / average, "%", 85, 115);
    }
  }
}

// Each in a process of its own, so that none leaves anything to the next.
BattleRecord PlayElsewhere(const std::string& mode, int number) {
  constexpr double Patience = 900;
  // Starts this same program with the word "one", which main() answers with PlayOne(). The child
  // prints its record as JSON, hence the wait for "{", for at most Patience seconds.
  backend::Process process({std::filesystem::read_symlink("/proc/self/exe"), "one", mode, std::to_string(number)});
  BattleRecord record;
  // A child without a readable record doesn't stop the run: its number goes into the errors, which
  // Print() lists below the table.
  if (!ReadJson(process.Hear("{", Patience), record)) record.errors = "number " + std::to_string(number) + " failed";
  return record;
}

std::vector<BattleRecord> PlayAll(const std::string& mode, int count) {
  std::vector<BattleRecord> records(static_cast<std::size_t>(count));
  std::atomic<int> next = 0;
  std::vector<std::jthread> workers;
  // hardware_concurrency() may return 0 when the number is unknown, so at least one worker is
  // started.
  for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); ++i) {
    workers.emplace_back([&] {
      // The atomic counter hands each number to one worker, who writes only that slot. So the
      // records need no lock, and they end up in the order of their numbers.
      for (int number = next++; number < count; number = next++)
        records[static_cast<std::size_t>(number)] = PlayElsewhere(mode, number);
    });
  }
  // Destroying a jthread joins it. This must happen before the return, which would otherwise take
  // the records while workers still write to them.
  workers.clear();
  return records;
}

int PlayOne(GameModeType mode, int number) {
  Battle battle(mode, number);
  if (!battle.Start()) return std::printf("No battle came about\n%s", battle.Log().c_str()), 1;
  std::puts(WriteJson(battle.Play()).c_str());
  return 0;
}

}  // namespace

int main(int count, char** words) {
  const std::string first = count > 1 ? words[1] : "100";
  if (first == "one") {
    const auto mode = EnumValue<GameModeType>(count > 2 ? words[2] : "Deathmatch");
    return mode ? PlayOne(*mode, count > 3 ? std::atoi(words[3]) : 0) : 1;
  }
  // Everything after the number of battles is a mode. min() keeps the range empty, not reversed,
  // when no words were given.
  std::vector<std::string> modes(words + std::min(count, 2), words + count);
  if (modes.empty())
    for (const GameModeType mode : BattleModes) modes.emplace_back(EnumName(mode));
  std::vector<BattleRecord> all;
  for (const std::string& mode : modes) {
    Table table;
    // atoi() gives 0 for what is no number, and max() turns that into one battle.
    for (const BattleRecord& battle : PlayAll(mode, std::max(std::atoi(first.c_str()), 1))) table.Add(battle);
    // Plays number 0 once more and compares its way with the first record, which is number 0
    // because PlayAll() keeps the order.
    table.Print(mode, PlayElsewhere(mode, 0).way == table.Battles().front().way);
    std::fflush(stdout);
    all.insert(all.end(), table.Battles().begin(), table.Battles().end());
  }
  PrintGuns(all);
}
