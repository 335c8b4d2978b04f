// What players see of a battle: ./bench moments [MODE [WIDTHxHEIGHT]] plays one of each mode by keys and mouse, and saves a
// sheet to pictures/MODE.png: how one enters, the lane, a fight, a hit, one's death, the next life, the result, the winners.
#include <cstdio>
#include <functional>

#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "game/battle/BattleEvents.h"
#include "game/data/GameModes.h"
#include "tests/Hands.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

class Moments {
 public:
  explicit Moments(GameModeType mode, int width, int height) : m_mode(mode) {
    Window::Open(Output::Memory, width, height);
    Window::SetDrawing(false);
    m_game.StartWithServers({.countdown = 0});
    Bus::On<DamageDealt>() += {this, [this] { m_hasHit = true; }};
  }

  bool Draw() {
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(game::RoomType::Lobby); }, 60)) return false;
    Matches().TryStartCustom(FindScene(m_mode), EnumName(m_mode), /*enableBot=*/true);
    if (!m_game.scene.RunUntil(Hands::IsInBattle, 60)) return false;
    const auto isDead = [] { return Hands::Me() && Hands::Me()->IsDead(); };
    Add(0.5);
    Add(2.5);
    PlayUntil([&] { return std::exchange(m_hasHit, false); });
    Add(0.1);
    PlayUntil([&] { return std::exchange(m_hasHit, false); });
    Add(0);
    PlayUntil(isDead);
    Add(2);
    PlayUntil([&] { return !isDead(); });
    Add(0.5);
    PlayUntil([] { return !Hands::IsInBattle(); });
    Add(2);
    Add(7);
    WriteFile("pictures/" + std::string(EnumName(m_mode)) + ".png", m_sheet.ToPng());
    return true;
  }

 private:
  void Frame() { Hands::IsInBattle() ? m_hands.Play() : m_game.scene.Frames(); }
  void PlayUntil(const std::function<bool()>& isReached) {
    while (Hands::IsInBattle() && !isReached()) Frame();
  }
  void Add(double secondsLater) {
    for (const double end = Clock::Now() + secondsLater; Clock::Now() < end;) Frame();
    Window::SetDrawing(true);
    Frame();
    Frame();
    m_sheet.Add();
    Window::SetDrawing(false);
  }

  const GameModeType m_mode;
  TestGame m_game;
  Hands m_hands{m_game.scene, {.reaction = 0.3, .error = 2, .sidesteps = true, .degreesAFrame = 5}};
  PictureSheet m_sheet{8};
  bool m_hasHit = false;
};

}  // namespace

int main(int count, char** words) {
  int width = 1280, height = 720;
  if (count > 2) std::sscanf(words[2], "%dx%d", &width, &height);
  std::filesystem::create_directory("pictures");
  bool isDrawn = true;
  for (const GameModeType mode : BattleModes()) {
    if (count < 2 || EnumName(mode) == words[1]) isDrawn = Moments(mode, width, height).Draw() && isDrawn;
  }
  return isDrawn ? 0 : 1;
}
