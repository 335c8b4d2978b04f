// A client for tests, told in lines what to do: "battle", "lobby", or "ok" to a dialog. It tells where it is each time that
// changes: "battle 3 master" is a battle with three players, run by this one.
#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <iostream>
#include <thread>

#include "engine/input/Input.h"
#include "game/lobby/LobbyEmojiController.h"
#include "tests/Onlooker.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

const Registered<TestPlayer> registeredPlayer;
const Registered<TestBattle> registeredBattle;

bool HasLine() {
  pollfd input{STDIN_FILENO, POLLIN, 0};
  return poll(&input, 1, 0) > 0;
}

Ref<SimpleDialog> Dialog() { return TheGame::ioc().getClass<IGuiManager>()->TryGet<SimpleDialog>(); }

std::string Place(TestGame& game) {
  if (Dialog()) return "dialog";
  const Room& room = Room::Current();
  const std::string master = room.IsMaster() ? " master" : "";
  if (game.IsIn(RoomType::Lobby)) return "lobby " + std::to_string(Room::Current().Players().size()) + master;
  if (game.IsIn(RoomType::Game)) return "battle " + std::to_string(Scenes::FindAll<TestPlayer>().size()) + master;
  return "elsewhere";
}

}  // namespace

int main(int count, char** words) {
  if (count != 4) return 1;
  TestGame game;
  Servers::Set("meta", words[1]);
  Servers::Set("rooms", words[2]);
  Device::Current().id = words[3];
  game.Start();
  std::string told;
  Onlooker onlooker;
  for (;;) {
    game.scene.Frames();
    onlooker.Watch();
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
    if (const std::string place = Place(game); place != told) std::cout << (told = place) << std::endl;
    if (!HasLine()) continue;
    std::string line;
    if (!std::getline(std::cin, line)) return 0;
    if (line == "battle") game.Matches().TryStartCustom("BattleScene_Test", "Deathmatch", /*enableBot=*/false);
    if (line.starts_with("hold ")) Input::Current().Press(KeyCode{line[5]}, true);
    if (line.starts_with("release ")) Input::Current().Press(KeyCode{line[8]}, false);
    if (line == "wave") Scenes::Find<LobbyEmojiController>()->Emote(EmotionType::Wave);
    if (line == "me" || line == "others") std::cout << line << ": " << onlooker.Tell(line == "me") << std::endl;
    if (line == "ok" && Dialog()) Dialog()->Close();
    if (line == "lobby") game.Connection().StartJoinLobbyRoom();
  }
}
