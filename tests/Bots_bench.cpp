// Battles of bots as fast as they go, while the player just stands there: ./bench bots [MODE [BATTLES]]. Tells how they walk
// and fight, and fails when one did what no person would. "./bench bots MODE film" saves what a spectator sees.
#include <cstdio>
#include <cstring>
#include <ctime>
#include <map>
#include <string>

#include "backend/meta/Bots.h"
#include "backend/meta/Tables.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "engine/ui/Canvas.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/battle/score/IPointsController.h"
#include "game/bots/BotController.h"
#include "game/data/MapInfoContainer.h"
#include "game/rendering/CameraAdditionalData.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

template <class T> Ref<T> Controller() { return ControllersManager::Instance().GetController<T>(); }

// The first map that offers the mode, or an empty name if none does.
std::string FindScene(GameModeType mode) {
  for (const auto& map : Resources::Load<MapInfoContainer>("Data/MapInfoContainer")->maps) {
    if (std::ranges::count(map.avaliableModes, mode) > 0) return map.projectScene;
  }
  return "";
}

// A bad and a good level, which AddBots() gives out in turn. Neither is 0, because Tell() takes
// level 0 for somebody who is no bot of this bench.
constexpr int Levels[] = {1, 8};
struct Score {
  int kills = 0, deaths = 0;
};

// At it, or guarding it.
bool IsAtObjective(Vec3 place) {
  constexpr float Near = 5, Guarded = 15;
  // With a wagon only the wagon counts, within 5. Otherwise any control point within 15 will do,
  // and a mode without either counts as reached at once, so Deathmatch can't fail for it.
  if (const auto wagon = Controller<IWagonController>()) {
    return glm::distance(wagon->Wagon()->Position(), place) < Near;
  }
  const auto collection = Controller<IControlPointCollection>();
  if (!collection || collection->ControlPoints().empty()) return true;
  return std::ranges::any_of(collection->ControlPoints(), [place](const Ref<IControlPoint>& point) {
    return glm::distance(point->Position(), place) < Guarded;
  });
}

// How one has behaved so far.
struct Conduct {
  int level = 0;
  Vec3 place{0};
  double since = 0;  // when it came to that place, or last fought
  double longestRest = 0;
  float way = 0;
  int inWalls = 0;  // frames
  bool hasReached = false;

  // Must be called each frame, as it counts frames in walls and compares with the place kept from
  // earlier calls.
  void Watch(const BotController& bot) {
    constexpr float Step = 0.5f;
    const Vec3 now = bot.Object().Position();
    const double time = Clock::Now();
    // The kept place moves only when a rest ends, so slow steps add up: at 0.2 a frame the third
    // frame is 0.6 away and ends the rest. The dead and those with an enemy don't rest.
    if (glm::distance(now, place) > Step || bot.Player().IsDead() || bot.Hands().Enemy()) {
      // A jump of 3 or more, such as a return to life elsewhere, is not counted as walking.
      if (glm::distance(now, place) < 3) way += glm::distance(now, place);
      place = now;
      since = time;
    }
    longestRest = std::max(longestRest, time - since);
    hasReached |= IsAtObjective(now);
    // The wagon is met in the same layer as the walls, and bots have to stand close to it.
    const auto isWall = [](const Ref<Collider>& near) { return near->Object().name != "Wagon"; };
    const bool isInWall = std::ranges::any_of(Physics::Overlap(now, 0.25f, Layers::Mask({"Level"})), isWall);
    if (isInWall && !bot.Player().IsDead()) ++inWalls;
  }
};

class Battle {
 public:
  Battle(GameModeType mode, int number) : m_mode(mode) {
    for (int i = 0; i < number; ++i) Random::Shared().Below(2);  // each goes another way
    Servers::Set("meta", std::make_shared<backend::MetaServer>(
                             backend::MetaSettings{.content = "build/content", .data = m_data.Path()}));
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  }
  // Asks for a battle without the game's own bots and then adds those of this bench. False if the
  // lobby, the battle or the bots don't come in time.
  bool Start() {
    m_game.Start();
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(RoomType::Lobby); }, 60)) return false;
    m_game.scene.Run(2);
    m_game.Matches().TryStartCustom(FindScene(m_mode), std::string(EnumName(m_mode)), /*enableBot=*/false);
    if (!m_game.scene.RunUntil([] { return !IsOver(); }, 60)) return false;
    AddBots();
    // All six must be there, or Cost() would measure fewer bots than main() prints.
    return m_game.scene.RunUntil([] { return Scenes::FindAll<BotController>().size() == Bots; }, 60);
  }

  // Runs the battle to its end with a look at each bot after every frame, then prints the
  // verdicts. A bot is skipped until its player is initialized, because its conduct is found by
  // the nickname.
  bool Play() {
    while (!IsOver()) {
      m_game.scene.Frames();
      for (const Ref<BotController>& bot : Scenes::FindAll<BotController>())
        if (bot->Player().IsInitialized()) m_conducts[bot->Player().NickName()].Watch(*bot);
    }
    return Tell();
  }

  // Milliseconds of a frame that all bots take: what it lasts with them, less what it lasts while they are switched off.
  double Cost() {
    constexpr int Rounds = 60, Frames = 60;
    std::clock_t times[2]{};
    for (int round = 0; round < Rounds; ++round) {
      // Rounds with and without bots take turns, so that slow changes in the battle fall on both
      // sums alike. The last round, 59, is odd and leaves the bots switched on for Play().
      const bool isOn = round % 2 == 1;
      for (const Ref<BotController>& bot : Scenes::FindAll<BotController>()) {
        bot->Enable(isOn);
        bot->Feet().Enable(isOn);
        bot->Object().Find<NavAgent>()->Enable(isOn);
      }
      const std::clock_t start = std::clock();
      m_game.scene.Frames(Frames);
      // The bool is the index: times[0] is without bots, times[1] with them.
      times[isOn] += std::clock() - start;
    }
    // Each sum covers 30 rounds of 60 frames, 1800 in all, so 900 ms more with bots means 0.5 ms a
    // frame. It is processor time, not time on the wall.
    return 1000.0 * double(times[1] - times[0]) / CLOCKS_PER_SEC / (Rounds / 2 * Frames);
  }

  // By level.
  std::map<int, Score> Scores() const {
    std::map<int, Score> scores;
    for (const Ref<StatPlayer>& row : Controller<IBattleSceneController>()->PlayersStats()) {
      const auto conduct = m_conducts.find(row->PlayerName());
      // Whoever AddBots() didn't make, such as the idle player, belongs to no level.
      if (conduct == m_conducts.end()) continue;
      scores[conduct->second.level].kills += row->kills;
      scores[conduct->second.level].deaths += row->deaths;
    }
    return scores;
  }

  // Behind the bot that has come first.
  void Film() {
    constexpr int Sheets = 4, Pictures = 16;
    SceneObject& eye = SceneObject::Create("Spectator");
    eye.Add<Camera>().depth = 100;
    for (const Ref<Canvas>& canvas : Scenes::FindAll<Canvas>()) canvas->Object().SetActive(false);
    eye.Add<CameraAdditionalData>().postProcessing = true;
    for (int sheet = 0; sheet < Sheets; ++sheet) {
      PictureSheet pictures(Pictures);
      for (int i = 0; i < Pictures; ++i) {
        // A picture every 15 frames, so the four sheets of 16 cover 960 frames.
        for (int frame = 0; frame < 15; ++frame) {
          m_game.scene.Frames();
          const Ref<BotController> bot = Scenes::Find<BotController>();
          const Vec3 behind = bot->Object().Position() + Vec3(0, 2.2f, 0) - bot->Object().Forward() * 3.5f;
          // Goes a tenth of the remaining way each frame, so from 10 away it comes to 9, then 8.1,
          // and the picture doesn't jerk with the bot's turns. The rotation comes after, as it
          // aims from the new position.
          eye.SetPosition(Lerp(eye.Position(), behind, 0.1f));
          eye.SetRotation(LookRotation(bot->Object().Position() + Vec3(0, 0.6f, 0) - eye.Position()));
        }
        pictures.Add();
      }
      WriteFile("pictures/bots-" + std::to_string(sheet) + ".png", pictures.ToPng());
    }
  }

  std::string Log() { return m_game.scene.Log(); }

 private:
  static constexpr std::size_t Bots = 6;

  // True before the battle starts as well as after its end, so Start() can wait for the opposite.
  static bool IsOver() {
    const auto mode = Controller<IBattleModeController>();
    return !mode || !mode->IsStartBattle() || mode->IsEndBattle();
  }

  // As the server makes them, but half of them good and half of them bad, in both teams.
  void AddBots() {
    const backend::Tables tables = backend::Tables::Load("build/content/meta");
    std::vector<Json> bots;
    for (int i = 0; i < int(Bots); ++i) {
      const int level = Levels[i % 2];
      Json bot = backend::MakeBot(tables, 1001 + i, level, bots, Random::Shared());
      // Levels change with every bot and teams with every second one: red 1, red 8, blue 1, blue
      // 8, red 1, red 8. So each team has as many good bots as bad ones, though red has four and
      // blue two.
      if (m_mode != GameModeType::Deathmatch) bot["team"] = i % 4 < 2 ? "red" : "blue";
      // Noted under the name before the bot enters, so that Watch(), Scores() and Tell() find its
      // level by that name.
      m_conducts[bot["name"]].level = level;
      BotPackage package;
      // A bot that can't be read is not sent, and Start() then fails because the sixth never
      // comes.
      if (ReadJson(bot.dump(), package)) m_game.Matches().MatchNewBot.Raise(package);
      bots.push_back(std::move(bot));
    }
  }

  // Prints a row for everybody in the battle and is true only if each bot never rested longer than
  // 5 s, was in no wall for even one frame and reached an objective. Somebody without a conduct
  // gets an empty one of level 0 and passes.
  bool Tell() const {
    constexpr double LongestRest = 5;
    bool isSound = true;
    for (const Ref<StatPlayer>& row : Controller<IBattleSceneController>()->PlayersStats()) {
      const auto found = m_conducts.find(row->PlayerName());
      const Conduct conduct = found == m_conducts.end() ? Conduct{} : found->second;
      const bool isFine =
          conduct.level == 0 || (conduct.longestRest <= LongestRest && conduct.inWalls == 0 && conduct.hasReached);
      std::printf("  %-8s level %d %4d points %3d kills %3d deaths %5.0f m, rested %4.1f s, in walls %d%s\n",
                  row->PlayerName().c_str(), conduct.level, row->points, row->kills, row->deaths, conduct.way,
                  conduct.longestRest, conduct.inWalls, isFine ? "" : "  NOT like a person");
      isSound &= isFine;
    }
    return isSound;
  }

  const GameModeType m_mode;
  // Declared before m_game, so the folder is removed only after the game has been destroyed.
  const TemporaryFolder m_data;
  TestGame m_game;
  std::map<std::string, Conduct> m_conducts;
};

// What a spectator sees of one battle.
int Film(GameModeType mode) {
  Battle battle(mode, 0);
  Window::Open(Output::Memory, 720, 405);
  if (!battle.Start()) return 1;
  battle.Film();
  return 0;
}

}  // namespace

int main(int count, char** words) {
  std::vector<GameModeType> modes{GameModeType::Deathmatch, GameModeType::TeamDeathmatch,
                                  GameModeType::TeamDeathmatchTakePoint, GameModeType::TeamCAC,
                                  GameModeType::TeamWagonCapture};
  // An unknown name falls back to Deathmatch.
  if (count > 1) modes = {EnumValue<GameModeType>(words[1]).value_or(GameModeType::Deathmatch)};
  if (count > 2 && std::strcmp(words[2], "film") == 0) return Film(modes[0]);
  const int battles = count > 2 ? std::atoi(words[2]) : 2;

  bool isSound = true;
  std::map<int, Score> scores;
  for (int i = 0; i < battles * int(modes.size()); ++i) {
    // All battles of one mode come together: with two battles each, i = 5 gives modes[2]. As i
    // runs on through the modes, it also gives every battle another number for its chances.
    const GameModeType mode = modes[std::size_t(i / battles)];
    Battle battle(mode, i);
    if (!battle.Start()) return std::printf("No battle came about\n%s", battle.Log().c_str()), 1;
    // Cost() runs 3600 frames of this same battle before Play() watches the rest, so kills during
    // the measurement still count in the scores.
    std::printf("%s: six bots take %.2f ms a frame\n", std::string(EnumName(mode)).c_str(), battle.Cost());
    isSound &= battle.Play();
    for (const auto& [level, score] : battle.Scores()) {
      scores[level].kills += score.kills;
      scores[level].deaths += score.deaths;
    }
    std::fputs(battle.Log().substr(0, 2000).c_str(), stdout);
  }
  for (const auto& [level, score] : scores)
    std::printf("level %d: %d kills, %d deaths\n", level, score.kills, score.deaths);
  // One bot that failed in any battle makes the whole run fail, though the remaining battles are
  // still played.
  return isSound ? 0 : 1;
}
