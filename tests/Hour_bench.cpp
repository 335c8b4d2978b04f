// ./bench hour: an hour of game time in the lobby. The player walks about, somebody else comes and goes, and every ten
// minutes the room server starts anew. Prints how far the player has walked: that is the same in every run.
// ./bench hour matches: an hour of battles in all modes, each up to its reward.
// Both fail when the log isn't empty, or when memory still grows after the first ten minutes or the third match.
#include <malloc.h>

#include <cmath>
#include <cstdio>
#include <optional>
#include <span>

#include "engine/audio/Voices.h"
#include "engine/input/Input.h"
#include "engine/testing/TestPeer.h"
#include "game/arsenal/InventoryStartScreen.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/foundation/IResourceManager.h"
#include "game/lobby/people/LobbyEmojiController.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "tests/ExitCode.h"
#include "tests/Hands.h"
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
    const auto me = FindController<LobbyPlayerController>();
    const Vec3 start = me->Object().Position();
    Input::Current().Press(KeyCode{key}, true);
    scene.Run(8);
    Input::Current().Press(KeyCode{key}, false);
    FindController<LobbyEmojiController>()->Emote(EmotionType::Wave);
    scene.Run(2);
    way += glm::distance(start, me->Object().Position());
  }
  return way;
}

// Goes from the battle's end to the lobby, by way of the reward, perhaps a new level, and one's gear.
bool GoToLobby(TestGame& game, Hands& hands) {
  return game.scene.RunUntil(
      [&] {
        for (const char* button : {"_rewardButton", "take", "continue"}) hands.Tap(button);
        if (Gui().TryGet<InventoryStartScreen>()) hands.Press(KeyCode::Escape);
        return game.IsIn(RoomType::Lobby);
      },
      60);
}

// Pictures and sounds stay in memory once they were needed. With all of them loaded, only leaks let it grow.
void LoadEverything() {
  Resources::LoadAll<Asset>("");
  for (const Ref<AudioClip>& clip : Resources::LoadAll<AudioClip>(""))
    Voices::Current().Start({.clip = clip, .volume = 0});
  const auto packages = TheGame::ioc().getClass<IResourceManager>();
  for (const Ref<ActiveAbility>& ability : Resources::LoadAll<ActiveAbility>(""))
    packages->GetResource<Sprite>(ability->CardSpriteName());
}

bool PlayMatches(TestGame& game) {
  constexpr std::size_t Forgiven = 1'000'000;
  Hands hands(game.scene);
  bool isSound = game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60);
  LoadEverything();
  std::size_t early = 0;
  const std::vector<GameModeType> modes = BattleModes();
  const double end = Clock::Now() + Minutes * 60;
  for (std::size_t match = 0; Clock::Now() < end; ++match) {
    const GameModeType mode = modes[match % modes.size()];
    game.scene.Run(2);
    Matches().TryStartCustom(FindScene(mode), EnumName(mode), /*enableBot=*/true);
    isSound &= hands.AwaitBattle();
    game.scene.Run(3);
    hands.Battle();
    if (!GoToLobby(game, hands)) {
      std::puts("no way back to the lobby");
      return false;
    }
    game.scene.Run(2);
    const std::size_t now = BytesInUse();
    if (match == 2) early = now;
    const std::string log = game.scene.Log();
    std::printf("match %zu, %s: %.1f MB\n%s", match + 1, std::string(EnumName(mode)).c_str(), double(now) / 1e6,
                log.substr(0, 1000).c_str());
    std::fflush(stdout);
    isSound &= log.empty() && (match <= 2 || now < early + Forgiven);
  }
  std::printf("an hour of matches, %s\n", isSound ? "nothing left behind" : "NOT as it should be");
  return isSound;
}

}  // namespace

int main(int count, char** words) {
  TestGame game;
  game.StartWithServers();
  if (count > 1 && std::string_view(words[1]) == "matches") return ExitCode(PlayMatches(game));

  bool isSound = true;
  float way = 0;
  std::size_t early = 0;
  for (int minute = 0; minute < Minutes; ++minute) {
    if (minute % MinutesOfARoom == 0 && minute > 0) {
      const std::size_t now = BytesInUse();
      if (!early) early = now;
      std::printf("after %d minutes: %.1f MB, %.0f m walked\n", minute, static_cast<double>(now) / 1e6, way);
      isSound &= now < early + ForgivenBytes;
    }
    const bool isLost = minute % MinutesOfARoom == MinutesOfARoom / 2;
    if (isLost) {
      Servers::Set("rooms", std::make_shared<backend::RoomServer>());
      game.scene.Run(1);
    }
    isSound &= game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 30);
    game.scene.Run(2);
    if (isLost) game.scene.Log();  // drops what the log says of the lost server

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
  return ExitCode(isSound);
}
