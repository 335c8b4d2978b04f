// A client for tests, which is told in lines what to do: `Orders`. It prints where it is each time that changes
// ("battle 3 master" is a battle with three players, run by this client), and "saw ..." when its player sees something
// impossible.
#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <iostream>
#include <map>
#include <thread>

#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/Objectives.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/ModeData.h"
#include "game/foundation/tools/Format.h"
#include "game/lobby/people/LobbyEmojiController.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/guns/Projectile.h"
#include "tests/Hands.h"
#include "tests/Looks.h"
#include "tests/Onlooker.h"
#include "tests/TestGame.h"

namespace {

using namespace game;
using game::Format;
using namespace std::chrono_literals;

bool HasLine() {
  pollfd input{STDIN_FILENO, POLLIN, 0};
  return std::cin.rdbuf()->in_avail() > 0 || poll(&input, 1, 0) > 0;
}

double ProcessorTime() {  // seconds that this thread has worked
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

Ref<SimpleDialog> Dialog() { return Gui().TryGet<SimpleDialog>(); }

std::string Place(TestGame& game) {
  if (Dialog()) return "dialog";
  const Room& room = Room::Current();
  const std::string master = room.IsMaster() ? " master" : "";
  if (game.IsIn(RoomType::Lobby)) return "lobby " + std::to_string(Room::Current().Players().size()) + master;
  if (game.IsIn(RoomType::Game)) return "battle " + std::to_string(Scenes::FindAll<TestPlayer>().size()) + master;
  return "elsewhere";
}

void Fight(const std::string& mode) {
  Matches().TryStartCustom(FindScene(EnumValue<GameModeType>(mode).value()), mode, /*enableBot=*/true);
}

// "running 2 people 4 bots 171 s 10:20 30 points wagon 0.25 master"
std::string Match() {
  const auto scene = FindController<IBattleSceneController>();
  const auto mode = FindController<IBattleModeController>();
  if (!scene || !mode) return "none";
  const std::vector<Ref<PlayerModel>> players = scene->AllPlayerModels();
  const auto people = std::ranges::count(players, true, [](const auto& player) { return player->IsPlayer; });
  int points = 0;
  for (const Ref<StatPlayer>& row : scene->PlayersStats()) points += row->points;
  const auto wagon = FindController<IWagonController>();
  return Format("{0} {1} people {2} bots {3} s {4}:{5} {6} points wagon {7}{8}",
                mode->IsEndBattle()     ? "ended"
                : mode->IsStartBattle() ? "running"
                                        : "waiting",
                people, players.size() - static_cast<std::size_t>(people), static_cast<int>(mode->TimeToEnd()),
                scene->TeamScore(Team::red), scene->TeamScore(Team::blue), points, wagon ? wagon->DistanceRatio() : 0,
                Room::Current().IsMaster() ? " master" : "");
}

// "safe" is who can't be hurt yet: the battle hasn't begun, or they have just come.
std::string_view StateOf(const IGamePlayerController& player) {
  const auto mode = FindController<IBattleModeController>();
  if (player.Object().tag == PlayerTags::DEAD) return "dead";
  return mode && mode->IsBattleInProgress() && player.Health().dmgPercentImmortal > 0 ? "alive" : "safe";
}

// Like "lives: 100 alive 700+0, killed 1, died 0; ...": each player's id, state, health+armor, kills and deaths.
std::string Lives() {
  std::map<std::string, std::string> lives;
  const auto scene = FindController<IBattleSceneController>();
  for (const Ref<PlayerModel>& player : scene ? scene->AllPlayerModels() : std::vector<Ref<PlayerModel>>()) {
    const PlayerHealth& health = player->Controller->Health();
    const StatPlayer& row = player->Controller->PointsController()->StatInfo();
    lives[player->ID] = Format("{0} {1} {2}+{3}, killed {4}, died {5}; ", player->ID, StateOf(*player->Controller),
                               health.hp, health.armor, row.kills, row.deaths);
  }
  std::string told = "lives: ";
  for (const auto& [id, life] : lives) told += life;
  return told;
}

// Like "looks: 100 alive in BodyM1_Near ... ; ": what Looks tells of each player. Looks::AreAlike needs the blank
// before ";": it compares word by word.
std::string EverybodysLooks() {
  std::map<std::string, std::string> looks;
  const auto scene = FindController<IBattleSceneController>();
  for (const Ref<PlayerModel>& player : scene ? scene->AllPlayerModels() : std::vector<Ref<PlayerModel>>()) {
    if (player->Controller->IsInitialized()) looks[player->ID] = Looks(*player->Controller).Tell();
  }
  std::string told = "looks: ";
  for (const auto& [id, look] : looks) told += look + " ; ";
  return told;
}

// Puts on this body, as the wardrobe does.
void Dress(const std::string& body) {
  const auto me = FindController<IGamePlayerController>();
  const Ref<RuntimePlayerSkinController> skin = me->SkinController();
  skin->SendCurrentConfiguration(skin->Configuration()->WithPart(BodyPart::Body, body));
}

// "things: Dome at 1.0 0.1 5.2; ", all that players have put into the battle.
std::string Things() {
  std::string told = "things: ";
  for (const Ref<NetObject>& thing : Scenes::FindAll<NetObject>()) {
    if (thing->netId < IdsPerActor || thing->Object().Find<IPlayerController>()) continue;
    const Vec3 at = thing->Object().Position();
    told += Format("{0} at {1:F1} {2:F1} {3:F1}; ", thing->Object().name, at.x, at.y, at.z);
  }
  return told;
}

void Throw() {
  const auto weapons = FindController<IPlayerWeaponController>();
  if (!weapons) return;
  const Vec3 eyes = weapons->PlayerController()->CameraInfo()->cameraTransform->Position();
  ThrowFrom(*weapons->CurrentWeapon(), "Abilities/Objects/Shell", eyes, {eyes, Vec3(0.2f, -1, 0)}, 10);
}

// Hits everybody else with so much damage, in bullets of 100.
void Hurt(int damage) {
  constexpr int Bullet = 100;
  const auto scene = FindController<IBattleSceneController>();
  if (!scene) return;
  for (const Ref<PlayerModel>& other : scene->OtherPlayerModels()) {
    for (int left = damage; left > 0; left -= Bullet)
      PhotonMessages::SendDamageMessage(*other->PhotonView, To::All, {.damage = std::min(left, Bullet)});
  }
}

std::string LastLines(std::string log) {
  constexpr std::size_t Most = 1000;
  std::ranges::replace(log, '\n', '|');
  return log.substr(log.size() - std::min(log.size(), Most));
}

// "Win for blue, winner blue, 30:20, 1005 100 points 5-2-1, ...": with kills, deaths and assists
std::string Result() {
  const Ref<BattleFinishedData> data = EndBattleScene::LastBattleFinishedData();
  if (!data) return "none";
  const int blue = data->isLocalTeamBlue ? data->FriendScore : data->EnemyScore;
  const int red = data->isLocalTeamBlue ? data->EnemyScore : data->FriendScore;
  std::string told = Format("{0} for {1}, winner {2}, {3}:{4}", EnumName(data->Result),
                            data->isLocalTeamBlue ? "blue" : "red", EnumName(data->WinnerTeam), blue, red);
  for (const BattleFinishedPlayer& player : data->AllPlayers) {
    const auto& scores = player.Scores;
    told += Format(", {0} {1} points {2}-{3}-{4}", player.id, scores.at(ScoreType::Points), scores.at(ScoreType::Kills),
                   scores.at(ScoreType::Deaths), scores.at(ScoreType::Assists));
  }
  return told;
}

// The facts of a battle that everybody should see alike: "score=10:20 point1=red 1005=blue,alive,50,3-1-0,2 ". A
// player's numbers are points, kills, deaths and assists, and how much they carry.
std::string Facts() {
  const auto scene = FindController<IBattleSceneController>();
  std::string told = Format("score={0}:{1} ", scene->TeamScore(Team::red), scene->TeamScore(Team::blue));
  const auto points = FindController<IControlPointCollection>();
  for (int number = 0; const auto& point : points ? points->ControlPoints() : std::vector<Ref<IControlPoint>>())
    told += Format("point{0}={1} ", ++number, EnumName(point->CurrentOwner()));
  const auto stuff = FindController<IStuffManager>();
  for (const Ref<PlayerModel>& player : scene->AllPlayerModels()) {
    const StatPlayer& row = player->Controller->PointsController()->StatInfo();
    const int carried = stuff && player->IsPlayer ? stuff->CountOf(player->PhotonView->Owner()) : 0;
    told += Format("{0}={1},{2},{3},{4}-{5}-{6},{7} ", player->ID, EnumName(player->Team),
                   player->Controller->IsDead() ? "dead" : "alive", row.points, row.kills, row.deaths, row.assists,
                   carried);
  }
  return told;
}

// What the player sees: "lobby", "searching", "loading", "dialog TEXT" or "winners". In a battle: Match(), "in ROOM",
// then Facts(), or Result() once it is over; "outside in ROOM" until the player has come into it.
std::string State(TestGame& game) {
  if (const auto dialog = Dialog()) return "dialog " + dialog->Object().FindInChildren<Text>()->text;
  const std::string& scene = Scenes::Active().name;
  if (scene == "Winners_Scene") return "winners";
  if (game.IsIn(RoomType::Lobby)) return Matches().Matching() ? "searching" : "lobby";
  if (!FindController<IBattleSceneController>()) return "loading";
  const std::string room = " in " + Room::Current().Name() + " ";
  if (!Hands::Me()) return "outside" + room;
  const Ref<BattleFinishedData> end = EndBattleScene::LastBattleFinishedData();
  return Match() + room + (end && end->RoomId == Room::Current().Name() ? Result() : Facts());
}

struct Puppet {
  TestGame& game;
  Onlooker onlooker = {};
  Hands hands{game.scene};
  bool isHunting = false;
  double frameTime = 0;  // seconds of processor time that a frame takes, on average

  // Plays a frame of `seconds`. While the puppet hunts in a battle, plays one or more frames of 1/60 s instead.
  void Live(double seconds) {
    const double start = ProcessorTime();
    if (isHunting && Hands::IsInBattle()) {
      hands.Play();
    } else {
      hands.LookAround();
      Engine::Current().Step(seconds);
    }
    frameTime += (ProcessorTime() - start - frameTime) / 60;
    onlooker.Watch();
  }
};

using Rest = const std::string&;  // what follows the order's own words in the line

void Minimise(Puppet& puppet, Rest seconds) {
  Engine::Current().Pause(true);
  puppet.game.scene.Run(std::stoi(seconds));
}

void StartDuel(Puppet&, Rest) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/false);
}

void TellLog(Puppet& puppet, Rest) {
  std::cout << "log " << Place(puppet.game) << ": " << LastLines(puppet.game.scene.Log()) << std::endl;
}

void TellState(Puppet& puppet, Rest) {
  std::cout << "state " << Clock::RealNow() << " " << State(puppet.game) << std::endl;
}

struct Order {
  std::string_view words;  // with a blank at their end: something follows, like "hold w"
  void (*obey)(Puppet&, Rest rest);
};
constexpr Order Orders[] = {
    // Orders to go somewhere.
    {"lobby", [](Puppet& puppet, Rest) { puppet.game.Connection().StartJoinLobbyRoom(); }},
    {"play", [](Puppet&, Rest) { Matches().TryStart(); }},
    {"stop", [](Puppet&, Rest) { Matches().TryLeaveCurrentMatch(); }},
    {"fight ", [](Puppet&, Rest mode) { Fight(mode); }},
    {"duel", StartDuel},  // without bots
    {"battle", [](Puppet&, Rest) { Matches().TryStartCustom("BattleScene_Test", "Deathmatch", /*enableBot=*/false); }},
    {"ok",
     [](Puppet&, Rest) {
       if (Dialog()) Dialog()->Close();
     }},
    // Orders to do something in the lobby or in a battle.
    {"hunt", [](Puppet& puppet, Rest) { puppet.isHunting = true; }},  // by keys and mouse, in each battle
    {"hold ", [](Puppet&, Rest key) { Input::Current().Press(KeyCode{key[0]}, true); }},
    {"release ", [](Puppet&, Rest key) { Input::Current().Press(KeyCode{key[0]}, false); }},
    {"wave", [](Puppet&, Rest) { FindController<LobbyEmojiController>()->Emote(EmotionType::Wave); }},
    {"dress ", [](Puppet&, Rest body) { Dress(body); }},
    {"throw", [](Puppet&, Rest) { Throw(); }},                         // a shell to one's feet
    {"hurt ", [](Puppet&, Rest damage) { Hurt(std::stoi(damage)); }},  // hits everybody else
    // Seconds in which the client stands still, though its connection lives on.
    {"hang ", [](Puppet&, Rest seconds) { std::this_thread::sleep_for(std::chrono::seconds(std::stoi(seconds))); }},
    {"minimise ", Minimise},  // in the background until "restore"; lets so many seconds pass at once
    {"restore", [](Puppet&, Rest) { Engine::Current().Pause(false); }},
    // Orders to print something.
    {"me", [](Puppet& puppet, Rest) { std::cout << "me: " << puppet.onlooker.Tell(true) << std::endl; }},
    {"others", [](Puppet& puppet, Rest) { std::cout << "others: " << puppet.onlooker.Tell(false) << std::endl; }},
    {"lives", [](Puppet&, Rest) { std::cout << Lives() << std::endl; }},
    {"looks", [](Puppet&, Rest) { std::cout << EverybodysLooks() << std::endl; }},
    {"things", [](Puppet&, Rest) { std::cout << Things() << std::endl; }},
    {"match", [](Puppet&, Rest) { std::cout << "match " << Match() << std::endl; }},
    {"result", [](Puppet&, Rest) { std::cout << "result " << Result() << std::endl; }},
    {"state", TellState},
    {"log", TellLog},  // what was logged since the last time
    {"frame", [](Puppet& puppet, Rest) { std::cout << "frame " << puppet.frameTime * 1000 << " ms" << std::endl; }},
};

void Obey(const std::string& line, Puppet& puppet) {
  for (const auto& [words, obey] : Orders) {
    if (words.ends_with(' ') ? line.starts_with(words) : line == words) obey(puppet, line.substr(words.size()));
  }
}

}  // namespace

int main(int count, char** words) {
  if (count != 4) return 1;
  std::ios::sync_with_stdio(false);  // so that HasLine sees what std::cin has read ahead
  TestGame game;
  Servers::Set("meta", words[1]);
  Servers::Set("rooms", words[2]);
  Device::Current().id = words[3];
  game.Start();
  std::string told;
  game.watcher.Noticed += [](const std::string& fault) { std::cout << "saw " << fault << std::endl; };
  Puppet puppet{game};
  constexpr double Frame = 1 / 60.0, LongestFrame = 0.1;  // seconds
  double late = 0;
  auto next = std::chrono::steady_clock::now();
  for (;;) {
    const double begun = Clock::Utc();  // a clock that no pause stops
    // Time that a busy machine has lost is made up for by longer frames, as in the game itself.
    puppet.Live(std::clamp(late, Frame, LongestFrame));
    const std::chrono::duration<double> played(Clock::Utc() - begun);
    next = std::max(next + std::chrono::round<std::chrono::nanoseconds>(played), std::chrono::steady_clock::now() - 2s);
    std::this_thread::sleep_until(next);
    late = std::chrono::duration<double>(std::chrono::steady_clock::now() - next).count();
    if (const std::string place = Place(game); place != told) std::cout << (told = place) << std::endl;
    if (!HasLine()) continue;
    std::string line;
    if (!std::getline(std::cin, line)) return 0;
    Obey(line, puppet);
  }
}
