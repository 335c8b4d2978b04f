// An hour in the lobby: one walks about, somebody else comes and goes, every ten minutes the room server is gone. Memory
// must stay flat after the first ten minutes and the log empty, and the way walked is the same in every run.
#include <malloc.h>

#include <cmath>
#include <cstdio>
#include <optional>

#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/testing/TestPeer.h"
#include "game/lobby/LobbyEmojiController.h"
#include "game/lobby/LobbyPlayerController.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

constexpr int Minutes = 60, MinutesOfARoom = 10;
constexpr std::size_t ForgivenBytes = 500'000;

std::size_t BytesInUse() {
  const struct mallinfo2 all = mallinfo2();
  return all.uordblks + all.hblkhd;
}

// Six ways of ten seconds each, and a wave after every one.
float WalkForAMinute(TestScene& scene) {
  float way = 0;
  for (const char key : {'w', 'd', 's', 'a', 'w', 's'}) {
    const auto me = ControllersManager::Instance().GetController<LobbyPlayerController>();
    const Vec3 start = me->Object().Position();
    Input::Current().Press(KeyCode{key}, true);
    scene.Run(8);
    Input::Current().Press(KeyCode{key}, false);
    ControllersManager::Instance().GetController<LobbyEmojiController>()->Emote(EmotionType::Wave);
    scene.Run(2);
    way += glm::distance(start, me->Object().Position());
  }
  return way;
}

}  // namespace

int main() {
  const TemporaryFolder data;
  TestGame game;
  Servers::Set("meta", std::make_shared<backend::MetaServer>(
                           backend::MetaSettings{.content = "build/content", .data = data.Path()}));
  Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  game.Start();

  bool isSound = true;
  float way = 0;
  std::size_t early = 0;
  for (int minute = 0; minute < Minutes; ++minute) {
    if (minute % MinutesOfARoom == 0 && minute > 0) {
      const std::size_t now = BytesInUse();
      if (!early) early = now;
      std::printf("after %d minutes: %.1f MB, %.0f m walked\n", minute, static_cast<double>(now) / 1e6, way);
      isSound &= now < early + ForgivenBytes;
      Servers::Set("rooms", std::make_shared<backend::RoomServer>());
      game.scene.Run(1);
    }
    isSound &= game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 30);
    game.scene.Run(2);
    if (minute > 0 && minute % MinutesOfARoom == 0) game.scene.Log();  // the loss itself is told

    std::optional<TestPeer> other;
    if (minute % 2 == 0) {
      other.emplace();
      other->Enter(Enter::Join, Room::Current().Name(), "Eve");
      other->Spawn({200001}, false, "LobbyPlayer");
    }
    way += WalkForAMinute(game.scene);
    if (other) other->Leave();
    const std::string log = game.scene.Log();
    isSound &= log.empty();
    std::fputs(log.c_str(), stdout);
  }
  std::printf("an hour: %.3f m walked, %s\n", way, isSound ? "nothing left behind" : "NOT as it should be");
  return isSound ? 0 : 1;
}
