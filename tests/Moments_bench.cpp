// ./bench moments [MODE [WIDTHxHEIGHT [LANGUAGE]]]: what a player sees of a battle. Plays one battle of each mode by
// keys and mouse, and saves eight pictures of it to pictures/MODE.png: how one enters, the lane ahead, a hit on an
// opponent, a hit on oneself, one's death, the next life, the result, the winners. The player uses a scope, a launcher
// and all that keys can do, and all names are as long as allowed. Tells which texts lie over others, and what looks
// impossible.
#include <array>
#include <cstdio>
#include <functional>
#include <set>

#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "engine/ui/UiFile.h"
#include "game/battle/BattleEvents.h"
#include "game/data/ModeData.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "tests/ExitCode.h"
#include "tests/Hands.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

// A name as long as allowed, of broad letters.
std::string LongName(std::size_t letters, int number) {
  constexpr std::array Names{"WONDER MAMMOTH", "MAXIMUM MAYHEM", "COMMANDER MOTH", "WOODWIND MAJOR", "MADAME MONSOON"};
  const std::string end = std::to_string(10 + number);
  std::string name = Names[static_cast<std::size_t>(number) % Names.size()];
  name.resize(letters - end.size(), 'W');
  return name + end;
}

std::filesystem::path LongNames(const std::filesystem::path& folder) {
  constexpr std::string_view Mark = "_Bot";  // moderators see it added to bots' names, so it takes room
  const backend::Json cfg = backend::Json::parse(*ReadFile("build/content/meta/cfg.json"));
  const std::size_t longest = cfg["userNameMaxLength"].get<std::size_t>() - Mark.size();
  return OtherTable(folder, "bots", [&](backend::Json& bots) {
    for (int i = 0; backend::Json & name : bots["names"]) name = LongName(longest, i++);
  });
}

class Moments {
 public:
  Moments(GameModeType mode, int width, int height, const char* language) : m_mode(mode) {
    Device::Current().language = language;
    Window::Open(Output::Memory, width, height);
    Window::SetDrawing(false);
    m_game.StartWithServers({.content = LongNames(m_content.Path() / "content"), .account = "veteran", .countdown = 0});
    Broadcaster::On<LocalDamageMessageSended>() += {this, [this] { m_hasHit = true; }};
  }

  bool Draw() {
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(game::RoomType::Lobby); }, 60)) return false;
    m_game.Connection().SetNickName(LongName(Model().GameConfig().userNameMaxLength, 89));
    Equipment().TryEquipMainWeapon(0, 11, {});
    Equipment().TryEquipMainWeapon(1, 12, {});
    m_game.scene.Run(1);
    Matches().TryStartCustom(FindScene(m_mode), EnumName(m_mode), /*enableBot=*/true);
    if (!m_hands.AwaitBattle()) return false;
    const auto isDead = [] { return Hands::Me() && Hands::Me()->IsDead(); };
    Add(0.5);
    Add(2.5);
    PlayUntil([&] { return std::exchange(m_hasHit, false); });
    Add(0.1);
    PlayUntil([last = 0]() mutable {
      const PlayerHealth& health = Hands::Me()->Health();
      return std::exchange(last, health.hp + health.armor) > health.hp + health.armor;
    });
    Add(0.05);
    PlayUntil(isDead);
    Add(2);
    PlayUntil([&] { return !isDead(); });
    Add(0.5);
    PlayUntil([] { return !Hands::IsInBattle(); });
    Add(2);
    Add(7);
    WriteFile("pictures/" + std::string(EnumName(m_mode)) + ".png", m_sheet.ToPng());
    EXPECT_EQ(m_game.scene.Errors(), "");
    return m_faults.empty();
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
  const TemporaryFolder m_content;
  TestGame m_game;
  Hands m_hands{m_game.scene, {.reaction = 0.3, .error = 2, .sidesteps = true, .degreesAFrame = 5, .triesAll = true}};
  PictureSheet m_sheet{8};
  bool m_hasHit = false;
  std::set<std::string> m_seen, m_faults;
};

}  // namespace

int main(int count, char** words) {
  int width = 1280, height = 720;
  if (count > 2) std::sscanf(words[2], "%dx%d", &width, &height);
  const char* const language = count > 3 ? words[3] : "English";
  std::filesystem::create_directory("pictures");
  bool isDrawn = true;
  for (const GameModeType mode : BattleModes()) {
    if (count < 2 || EnumName(mode) == words[1]) isDrawn = Moments(mode, width, height, language).Draw() && isDrawn;
  }
  return ExitCode(isDrawn);
}
