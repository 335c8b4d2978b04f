// ./bench presses [PRESSES [SEED]]: presses at random in menus, battles and rewards, on each kind of display and in
// each language. Meanwhile servers go and come back, the connection gets bad, the game hangs, and the window changes
// its size. After every 200 presses there must be a way back to the lobby, with nothing open there that wasn't at
// first, and no unexpected errors in the log. A fault is told with the last presses and with a seed.
// ./bench presses 200 SEED: repeats the presses that led to such a fault.
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <limits>
#include <map>
#include <sstream>
#include <thread>

#include "engine/core/Random.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Widgets.h"
#include "game/data/ModeData.h"
#include "game/gui/Canvases.h"
#include "game/lobby/LobbyScreen.h"
#include "game/meta/server/ServerError.h"
#include "game/session/ConnectionSceneCanvas.h"
#include "game/session/match/IMatchController.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

constexpr int PressesOfAVisit = 200;
constexpr double Patience = 25;  // seconds until something can be pressed, or the lobby is there
constexpr int BattleSeconds = 20;
constexpr double Never = std::numeric_limits<double>::infinity();

struct Display {
  int width, height, notch;
};
constexpr Display Displays[] = {{1280, 720, 0}, {1560, 720, 88}, {1024, 768, 0}};
constexpr const char* Languages[] = {"English", "Russian"};
constexpr const char* Accounts[] = {"new", "player", "regular", "veteran"};

template <class T, std::size_t Count> const T& OneOf(const T (&all)[Count], std::uint64_t which) {
  return all[which % Count];
}

class Visit {
 public:
  Visit(const std::filesystem::path& content, std::uint64_t seed)
      : m_seed(seed), m_chance(seed + 1), m_account(OneOf(Accounts, seed / 6)),
        m_settings{.content = content, .data = m_data.Path(), .account = m_account, .countdown = 2, .seed = seed} {
    Random::Shared() = Random(seed + 1);
    PlayOn(OneOf(Displays, seed));
    Device::Current().language = OneOf(Languages, seed / 3);
    m_game.StartWithServers(m_settings);
  }

  // False: something went wrong, and was told.
  bool Press(int count) {
    if (!GoHome()) return Fail("doesn't come to the lobby");
    const std::string home = Seen();
    for (int i = 0; i < count; ++i) {
      if (i % 70 == 35 && !Matches().Matching()) StartBattle();
      if (m_chance.Below(30) == 0) Disturb();
      if (Clock::RealNow() > m_awayUntil) ComeBack();
      if (!PressSomething()) return Fail("nothing answers");
      m_game.scene.Frames(1 + m_chance.Below(m_chance.Below(8) ? 30 : 180));
      if (!IsSound()) return false;
    }
    ComeBack();
    Servers::Between() = {};
    Input::Current().LetGo();
    if (!GoHome()) return Fail("doesn't find back to the lobby");
    return IsSound() && (Seen() == home || Fail("left over: " + Seen() + "instead of " + home));
  }

 private:
  void PlayOn(const Display& display) {
    Tell("a display of " + std::to_string(display.width));
    Device& device = Device::Current();
    device.screenWidth = display.width;
    device.screenHeight = display.height;
    device.safeArea = {{display.notch, 0}, {display.width - 2 * display.notch, display.height}};
  }

  static bool CanPress(const Widget& widget) {
    return dynamic_cast<const PointerClick*>(&widget) && widget.IsInteractable() && CanTap(widget.Object());
  }
  Ref<Widget> Choose() {
    std::vector<Ref<Widget>> widgets = Scenes::FindAll<Widget>();
    m_chance.Shuffle(widgets);
    const auto found = std::ranges::find_if(widgets, [](const auto& widget) { return CanPress(*widget); });
    return found == widgets.end() ? nullptr : *found;
  }
  Vec2 SomePlace() {
    const Device& device = Device::Current();
    return {m_chance.Below(device.screenWidth), m_chance.Below(device.screenHeight)};
  }

  // False: nothing can be pressed any more.
  bool PressSomething() {
    const int what = m_chance.Below(20);
    if (what < 2) return PressKey(KeyCode::Escape), true;
    if (what < 4) return PressKey(SomeKey()), true;
    if (what < 6) return Drag(SomePlace(), SomePlace()), true;
    if (what < 7) return Hold(), true;
    if (what < 8) return Type(), true;
    Ref<Widget> widget;
    if (!m_game.scene.RunUntil([&] { return bool(widget = Choose()); }, Patience)) return false;
    Press(widget->Object());
    return true;
  }
  void Press(const SceneObject& object) {
    const Ref<SceneObject> parent = object.Parent();
    Tell(parent ? parent->name + "/" + object.name : object.name);
    Tap(object);
  }
  KeyCode SomeKey() {
    constexpr std::string_view Keys = "wasdqrefc12 `\t\r\b";
    return KeyCode{Keys[std::size_t(m_chance.Below(int(Keys.size())))]};
  }
  // Holds keys until another press lets go, perhaps in another scene.
  void Hold() {
    const KeyCode key = SomeKey();
    Tell("holds key " + std::to_string(int(key)) + " and a mouse button");
    Input::Current().Press(key, true);
    Input::Current().MoveMouse(SomePlace());
    Input::Current().Press(m_chance.Below(2) ? MouseButton::Left : MouseButton::Right, true);
  }
  void Type() {
    constexpr const char* Words[] = {"a", "Ёж", "12", "`", "  ", "%s{0}<b>"};
    const std::string words = OneOf(Words, std::uint64_t(m_chance.Below(6)));
    Tell("types " + words);
    Input::Current().Type(words);
  }
  void PressKey(KeyCode key) {
    Tell("key " + std::to_string(int(key)));
    Input::Current().Press(key, true);
    m_game.scene.Frames(1 + m_chance.Below(10));
    Input::Current().Press(key, false);
  }
  void Drag(Vec2 from, Vec2 to) {
    constexpr int Finger = 5, Steps = 6;
    Tell("drag");
    Input::Current().Land(Finger, from);
    for (int step = 1; step <= Steps; ++step, m_game.scene.Frames()) {
      Input::Current().Move(Finger, glm::mix(from, to, float(step) / Steps));
    }
    Input::Current().Lift(Finger);
  }

  void StartBattle() {
    const std::vector<GameModeType> modes = BattleModes();
    const GameModeType mode = modes[std::size_t(m_chance.Below(int(modes.size())))];
    Tell("starts " + std::string(EnumName(mode)));
    Matches().TryStartCustom(FindScene(mode), EnumName(mode), /*enableBot=*/true);
  }

  void Disturb() {
    const char* const server = m_chance.Below(2) ? "meta" : "rooms";
    switch (m_chance.Below(7)) {
      case 0: Tell("loses " + std::string(server)); return StartServer(server);
      case 1:
        Tell("has no " + std::string(server));
        m_awayUntil = Clock::RealNow() + m_chance.Between(1, 40);
        return Servers::Set(server, std::shared_ptr<Server>());
      case 2:
        Tell("has a bad connection");
        return void(Servers::Between() = {.delay = 0.3, .jitter = 0.1, .loss = 0.1f});
      case 3: Tell("has a good connection"); return void(Servers::Between() = {});
      case 4: Tell("looks away"); return Input::Current().LetGo();
      case 5: Tell("hangs"); return Engine::Current().Step(m_chance.Between(1, 20));
      default: PlayOn(OneOf(Displays, std::uint64_t(m_chance.Below(3))));
    }
  }
  void StartServer(std::string_view name) {  // a new one, which knows only what the last one stored
    Servers::Set(std::string(name), std::shared_ptr<Server>());
    if (name == "meta") return Servers::Set("meta", std::make_shared<backend::MetaServer>(m_settings));
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
  }
  void ComeBack() {
    if (std::exchange(m_awayUntil, Never) == Never) return;
    Tell("has all servers again");
    StartServer("meta"), StartServer("rooms");
  }

  bool IsAtHome() {
    return m_game.IsIn(RoomType::Lobby) && !ConnectionSceneCanvas::Current() && Scenes::Find<LobbyScreen>() &&
           !Gui().ModalWindowOpened();
  }
  // Goes to the lobby as somebody does who knows the game.
  bool GoHome() {
    return m_game.scene.RunUntil(
        [&] {
          m_game.scene.Run(0.5);
          if (IsAtHome() && !Matches().Matching()) return m_game.scene.Run(1), IsAtHome();
          LeadOn();
          return false;
        },
        BattleSeconds + 3 * Patience);
  }
  void LeadOn() {
    constexpr std::string_view Names[] = {"continue", "take", "_rewardButton", "intro", "applyButton"};
    // Only by the search's cross: once the way to the battle has begun, nobody can stop the search any more.
    const Ref<SceneObject> cross = Scenes::FindNamed("pendingStopButton");
    if (m_game.IsIn(RoomType::Lobby) && cross && CanTap(*cross)) return Press(*cross);
    for (const Ref<Widget>& widget : Scenes::FindAll<Widget>()) {
      if (std::ranges::count(Names, widget->Object().name) > 0 && CanPress(*widget)) return Press(widget->Object());
    }
    if (Gui().ModalWindowOpened()) PressKey(KeyCode::Escape);
  }

  static std::string Seen() {
    std::string seen;
    for (const SceneObject* child : StaticCanvas::Instance()->Object().Children()) {
      if (child->IsActive() && child->name != "ScreenMessage") seen += child->name + " ";
    }
    return seen;
  }

  // The log may tell of refused or unknown things, and of a lost connection.
  static bool IsExpected(const std::string& error) {
    const auto isIn = [&](std::string_view words) { return error.find(words) != error.npos; };
    return isIn("Sending PhotonError") || isIn("Could not load settings from system buffer") ||
           isIn("Already pending match") || isIn("Initializing queue error") || isIn("Command to found") ||
           std::ranges::any_of(ServerErrorCodes::NotFatalErrorCodes, isIn);
  }
  bool IsSound() {
    std::istringstream errors(m_game.scene.Errors());
    for (std::string error; std::getline(errors, error);) {
      if (!IsExpected(error)) return Fail(error);
    }
    return true;
  }

  void Tell(std::string what) {
    constexpr std::size_t Last = 12;
    char time[16];
    std::snprintf(time, sizeof time, "%8.2f  ", Clock::RealNow());
    m_story.push_back(time + std::move(what));
    if (m_story.size() > Last) m_story.pop_front();
  }
  bool Fail(const std::string& fault) {
    std::printf("seed %llu, %dx%d, %s, %s:\n", static_cast<unsigned long long>(m_seed), Device::Current().screenWidth,
                Device::Current().screenHeight, Device::Current().language.c_str(), m_account);
    for (const std::string& line : m_story) std::printf("  %s\n", line.c_str());
    std::printf("  %8.2f  %s\n            open: %s%s%s%s\n", Clock::RealNow(), fault.c_str(), Seen().c_str(),
                ConnectionSceneCanvas::Current() ? "(loading) " : "",
                Matches().Matching() ? "(waits for a match) " : "",
                m_game.IsIn(RoomType::Lobby) ? "" : "(outside the lobby's room)");
    std::fflush(stdout);
    return false;
  }

  const std::uint64_t m_seed;
  Random m_chance;
  const char* const m_account;
  const TemporaryFolder m_data;
  const backend::MetaSettings m_settings;
  TestGame m_game;
  double m_awayUntil = Never;  // when the server that is away comes back
  std::deque<std::string> m_story;
};

// Each visit has a process of its own: it inherits nothing, and a crash ends only this visit.
class Visits {
 public:
  void Start(const std::filesystem::path& content, std::uint64_t seed, int presses) {
    while (m_running.size() >= std::max(std::thread::hardware_concurrency() / 2, 1u)) WaitForOne();
    const pid_t visit = fork();
    if (visit > 0) return void(m_running[visit] = seed);
    const bool isFine = Visit(content, seed).Press(presses);
    std::_Exit(isFine ? 0 : 1);
  }
  int Faults() {
    while (!m_running.empty()) WaitForOne();
    return m_faults;
  }

 private:
  void WaitForOne() {
    int status = 0;
    const auto visit = m_running.find(wait(&status));
    if (status != 0) ++m_faults;
    if (WIFSIGNALED(status)) std::printf("seed %d: ended by signal %d\n", int(visit->second), WTERMSIG(status));
    std::fflush(stdout);  // else the next visit, a copy of this process, would print it again
    m_running.erase(visit);
  }

  std::map<pid_t, std::uint64_t> m_running;
  int m_faults = 0;
};

}  // namespace

int main(int count, char** words) {
  const int presses = count > 1 ? std::atoi(words[1]) : 20'000;
  const std::uint64_t first = count > 2 ? std::strtoull(words[2], nullptr, 10) : 0;
  const TemporaryFolder folder;
  const std::filesystem::path content = ShortBattles(folder.Path(), BattleSeconds);
  Visits visits;
  for (int done = 0; done < presses; done += PressesOfAVisit) {
    visits.Start(content, first + std::uint64_t(done / PressesOfAVisit), std::min(PressesOfAVisit, presses - done));
  }
  std::printf("%d presses, %d visits ended in a fault\n", presses, visits.Faults());
  return visits.Faults() == 0 ? 0 : 1;
}
