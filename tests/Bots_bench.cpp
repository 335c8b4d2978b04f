// Battles of bots as fast as they go, while the player just stands there: bench-bots MODE [BATTLES]. Tells how they walk
// and fight, and fails when one did what no person would. "bench-bots MODE film" saves what a spectator sees.
#include <chrono>
#include <cstdio>
#include <cstring>
#include <map>
#include <string>

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "engine/ui/Canvas.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/IPointsController.h"
#include "game/bots/BotController.h"
#include "game/data/MapInfoContainer.h"
#include "game/rendering/CameraAdditionalData.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

template <class T> Ref<T> Controller() { return ControllersManager::Instance().GetController<T>(); }

std::string FindScene(GameModeType mode) {
  for (const auto& map : Resources::Load<MapInfoContainer>("Data/MapInfoContainer")->maps) {
    if (std::ranges::count(map.avaliableModes, mode) > 0) return map.projectScene;
  }
  return "";
}

// How one has behaved so far.
struct Conduct {
  Vec3 place{0};
  double since = 0;  // when it came to that place, or last fought
  double longestRest = 0;
  float way = 0;
  int inWalls = 0;  // frames

  void Watch(const BotController& bot) {
    constexpr float Step = 0.5f;
    const Vec3 now = bot.Object().Position();
    const double time = Clock::Now();
    if (glm::distance(now, place) > Step || bot.Player().IsDead() || bot.Hands().Enemy()) {
      if (glm::distance(now, place) < 3) way += glm::distance(now, place);
      place = now;
      since = time;
    }
    longestRest = std::max(longestRest, time - since);
    if (!bot.Player().IsDead() && !Physics::Overlap(now, 0.25f, Layers::Mask({"Level"})).empty()) ++inWalls;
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
  bool Start() {
    m_game.Start();
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(RoomType::Lobby); }, 60)) return false;
    m_game.scene.Run(2);
    m_game.Matches().TryStartCustom(FindScene(m_mode), std::string(EnumName(m_mode)), /*enableBot=*/true);
    return m_game.scene.RunUntil([] { return Scenes::FindAll<BotController>().size() >= 2; }, 60);
  }

  bool Play() {
    while (!IsOver()) {
      m_game.scene.Frames();
      for (const Ref<BotController>& bot : Scenes::FindAll<BotController>())
        if (bot->Player().IsInitialized()) m_conducts[bot->Player().NickName()].Watch(*bot);
    }
    return Tell();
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
        for (int frame = 0; frame < 15; ++frame) {
          m_game.scene.Frames();
          const Ref<BotController> bot = Scenes::Find<BotController>();
          const Vec3 behind = bot->Object().Position() + Vec3(0, 2.2f, 0) - bot->Object().Forward() * 3.5f;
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
  static bool IsOver() {
    const auto mode = Controller<IBattleModeController>();
    return !mode || mode->IsEndBattle();
  }

  bool Tell() const {
    constexpr double LongestRest = 5;
    bool isSound = true;
    for (const Ref<StatPlayer>& row : Controller<IBattleSceneController>()->PlayersStats()) {
      const auto found = m_conducts.find(row->PlayerName());
      const Conduct conduct = found == m_conducts.end() ? Conduct{} : found->second;
      const bool isFine = conduct.longestRest <= LongestRest && conduct.inWalls == 0;
      std::printf("  %-8s %4d points %3d kills %3d deaths %5.0f m, rested %4.1f s, in walls %d%s\n",
                  row->PlayerName().c_str(), row->points, row->kills, row->deaths, conduct.way, conduct.longestRest,
                  conduct.inWalls, isFine ? "" : "  NOT like a person");
      isSound &= isFine;
    }
    return isSound;
  }

  const GameModeType m_mode;
  const TemporaryFolder m_data;
  TestGame m_game;
  std::map<std::string, Conduct> m_conducts;
};

}  // namespace

int main(int count, char** words) {
  const auto mode = EnumValue<GameModeType>(count > 1 ? words[1] : "Deathmatch");
  const bool isFilm = count > 2 && std::strcmp(words[2], "film") == 0;
  const int battles = count > 2 && !isFilm ? std::atoi(words[2]) : 1;
  bool isSound = true;
  for (int i = 0; i < battles && mode; ++i) {
    Battle battle(*mode, i);
    if (isFilm) Window::Open(Output::Memory, 720, 405);
    if (!battle.Start()) return std::printf("No battle came about\n%s", battle.Log().c_str()), 1;
    if (isFilm) return battle.Film(), 0;
    std::printf("%s %d\n", words[1], i + 1);
    isSound &= battle.Play();
    std::fputs(battle.Log().substr(0, 2000).c_str(), stdout);
  }
  return isSound ? 0 : 1;
}
