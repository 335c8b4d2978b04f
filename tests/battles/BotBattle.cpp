#include "tests/battles/BotBattle.h"

#include <algorithm>
#include <ctime>
#include <vector>

#include "backend/meta/Bots.h"
#include "backend/meta/Tables.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "engine/testing/TestPeer.h"
#include "engine/ui/Canvas.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/bots/BotController.h"
#include "game/bots/BotNavMeshController.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/session/match/MatchRecords.h"
#include "tests/battles/BattleWatch.h"

namespace game {
namespace {

constexpr std::size_t Bots = 8;

// The source of a battle's chances: a different one for each mode and `number`.
Random Chances(GameModeType mode, int number) {
  return Random(static_cast<std::uint64_t>(number * std::ssize(BattleModes()) + static_cast<int>(mode)) + 1);
}

double Milliseconds(std::clock_t since) { return 1000.0 * double(std::clock() - since) / CLOCKS_PER_SEC; }

bool IsOver() {
  const auto mode = FindController<IBattleModeController>();
  return !mode || mode->IsEndBattle();
}

bool IsWith(std::size_t bots) {
  const auto mode = FindController<IBattleModeController>();
  return mode && mode->IsStartBattle() && Scenes::FindAll<BotController>().size() == bots;
}

Ref<BotController> AnyAlive() {
  std::vector<Ref<BotController>> bots = Scenes::FindAll<BotController>();
  Random::Shared().Shuffle(bots);
  const auto alive = std::ranges::find_if(bots, [](const auto& bot) { return !bot->Player().IsDead(); });
  return alive == bots.end() ? bots.front() : *alive;
}

}  // namespace

BotBattle::BotBattle(GameModeType mode, int number) : m_mode(mode), m_number(number) {
  Random::Shared() = Chances(mode, number);
  Servers::Set("meta", std::make_shared<backend::MetaServer>(
                           backend::MetaSettings{.content = "build/content", .data = m_folder.Path()}));
  Servers::Set("rooms", std::make_shared<backend::RoomServer>());
}

bool BotBattle::Start() {
  m_game.Start();
  if (!m_game.scene.RunUntil([&] { return m_game.IsIn(RoomType::Lobby); }, 60)) return false;
  m_game.scene.Run(2);
  Matches().TryStartCustom(FindScene(m_mode, m_number / 2), std::string(EnumName(m_mode)), /*enableBot=*/false);
  if (!m_game.scene.RunUntil([] { return Room::Current().Settings().open && IsWith(0); }, 60)) return false;
  StepAside();
  AddBots();
  for (int frame = 0; frame < 3600 && !IsWith(Bots); ++frame) RunFrame();
  return IsWith(Bots);
}

void BotBattle::RunFrame() {
  const std::clock_t before = std::clock();
  m_game.scene.Frames();
  m_frames.push_back(static_cast<float>(Milliseconds(before)));
}

void BotBattle::StepAside() {
  const Ref<IGamePlayerController> me = FindController<IGamePlayerController>();
  FindController<IBattleSceneController>()->RemovePlayer(*me->CurrentPlayerModel());
  me->Object().SetActive(false);
}

// Adds bots as the server does, for both sides in turn: in modes with points to hold, the side that came first would
// win. Every second battle repeats the one before with the sides exchanged. So a side doesn't look better because
// chance gave it the better guns.
void BotBattle::AddBots() {
  constexpr int Levels[][2] = {{1, 4}, {4, 10}};
  const bool isExchanged = m_number % 2 == 1;
  Random deal = Chances(m_mode, m_number / 2);
  const backend::Tables tables = backend::Tables::Load("build/content/meta");
  std::vector<backend::Json> bots;
  std::vector<BotPackage> packages;
  std::vector<std::string> guns;
  for (int i = 0; i < int(Bots); ++i) {
    const int level = Levels[m_number / 4 % 2][i / 2 % 2];
    backend::Json bot = backend::MakeBot(tables, 1001 + i, level, bots, deal);
    if (HasTeams(m_mode)) bot["team"] = (i % 4 == 0 || i % 4 == 3) != isExchanged ? "blue" : "red";
    BotPackage& package = packages.emplace_back();
    if (!ReadJson(bot.dump(), package)) return;
    for (const PlayerWeapon& gun : package.weapons) guns.push_back(gun.RemoteConfig.sid);
    bots.push_back(std::move(bot));
  }
  Broadcaster::Raise(MatchNewUser{{.CurrentRoomWeapons = guns}});
  m_game.scene.Run(2);  // until the guns are loaded
  for (const BotPackage& package : packages) Broadcaster::Raise(package);
}

BattleRecord BotBattle::Play() {
  BattleWatch watch;
  TestPeer guest;
  guest.Enter(Enter::Join, Room::Current().Name(), "Eve");
  for (int i = 0; i < 60; ++i) RunFrame();
  guest.HeardBytes();  // leaves out what a newcomer gets at once
  const double start = Clock::Now();
  while (!IsOver()) {
    RunFrame();
    if (!IsOver()) watch.Look();
  }
  BattleRecord record = watch.Finish();
  record.bytesPerSecond = static_cast<float>(double(guest.HeardBytes()) / (Clock::Now() - start));
  for (std::size_t i = 0; i < m_frames.size(); ++i) {
    if (m_frames[i] > 1) record.slowFrames.push_back({static_cast<int>(i), m_frames[i]});
  }
  std::ranges::sort(record.slowFrames, std::greater(), &BattleRecord::SlowFrame::milliseconds);
  std::ranges::sort(m_frames);
  record.frame = m_frames[m_frames.size() / 2];
  if (const std::string errors = m_game.scene.Errors(); !errors.empty()) record.faults.push_back(errors.substr(0, 300));
  return record;
}

// What a frame lasts with six bots, less what it lasts while they are switched off.
float BotBattle::CostOfSix() {
  constexpr int Rounds = 60, Frames = 60;
  double times[2]{};
  for (int round = 0; round < Rounds; ++round) {
    const bool isOn = round % 2 == 1;
    for (const Ref<BotController>& bot : Scenes::FindAll<BotController>()) {
      bot->Enable(isOn);
      bot->Feet().Enable(isOn);
      bot->Object().Find<BotNavMeshController>()->Enable(isOn);
      bot->Object().Find<NavAgent>()->Enable(isOn);
    }
    const std::clock_t start = std::clock();
    m_game.scene.Frames(Frames);
    times[isOn] += Milliseconds(start);
  }
  return static_cast<float>((times[1] - times[0]) / (Rounds / 2 * Frames) * 6 / Bots);
}

// Films from behind one bot after the other, each as long as it lives.
bool BotBattle::Film() {
  constexpr int Sheets = 8, Pictures = 32, FramesOfAPicture = 14;
  Window::Open(Output::Memory, 720, 405);
  if (!Start()) return false;
  for (const Ref<Camera>& other : Scenes::FindAll<Camera>()) other->Enable(false);
  SceneObject& eye = SceneObject::Create("Spectator");
  Camera& camera = eye.Add<Camera>();
  eye.Add<CameraAdditionalData>().postProcessing = true;
  for (const Ref<Canvas>& canvas : Scenes::FindAll<Canvas>()) canvas->Object().SetActive(false);
  Ref<BotController> bot;
  for (std::size_t sheet = 0; sheet < Sheets; ++sheet) {
    PictureSheet pictures(Pictures);
    for (int frame = 0; frame < Pictures * FramesOfAPicture; ++frame) {
      camera.Enable(frame % FramesOfAPicture == 0);  // draws only what is filmed: drawing takes longest
      m_game.scene.Frames();
      const bool isOther = !bot || bot->Player().IsDead();
      if (isOther) bot = AnyAlive();
      const SceneObject& body = bot->Object();
      const Vec3 behind = body.Position() + Vec3(0, 1.4f, 0) - body.Forward() * 3.5f;
      eye.SetPosition(isOther ? behind : Lerp(eye.Position(), behind, 0.1f));
      eye.SetRotation(LookRotation(body.Position() + Vec3(0, 0.6f, 0) - eye.Position()));
      if (frame % FramesOfAPicture == 0) pictures.Add();
    }
    WriteFile("pictures/battle-" + std::to_string(sheet) + ".png", pictures.ToPng());
  }
  return true;
}

}  // namespace game
