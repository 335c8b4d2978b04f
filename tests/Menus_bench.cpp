// ./bench menus [NAME|all [WIDTHxHEIGHT]]: films how menus move when a finger taps or drags them. Each film goes to
// pictures/menu-NAME.png. The names: settings, drop-down, tuning, console, figure, market, offer, pass, wardrobe,
// way-back, gear, new-weapon, wave, dialog.
#include <cstdio>

#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/stage/WeaponView.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/people/LobbyEmojiController.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/Pushed.h"
#include "tests/ExitCode.h"
#include "tests/LobbyFriend.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

constexpr int Pictures = 8;

class Menus {
 public:
  Menus(std::string name, int width, int height) : m_name(std::move(name)) {
    Window::Open(Output::Memory, width, height);
    Window::SetDrawing(false);
    m_game.StartWithServers({.account = "veteran"});
    m_game.scene.RunUntil([] { return Scenes::Find<LobbyScreen>() && Scenes::Find<LobbyPlayerController>(); }, 60);
    Run(1);
  }

  void Run(double seconds) {
    for (const double end = Clock::Now() + seconds; Clock::Now() < end;) Frame();
  }
  void Tap(std::string_view path) {
    const std::string obstacle = TapOn(path);
    if (!obstacle.empty()) std::printf("%s: %s\n", m_name.c_str(), obstacle.c_str());
    m_isPlayed &= obstacle.empty();
    if (!m_isFilmed) Run(1);
  }
  // Drags from the middle of `what`, with one finger or with two that part. `way`: parts of the screen's height.
  void Drag(std::string_view what, Vec2 way, double seconds, bool withTwo = false) {
    const Vec2 from = MiddleOf(*Scenes::FindNamed(what));
    const int fingers = withTwo ? 2 : 1, frames = static_cast<int>(seconds * 60);
    for (int i = 0; i <= frames; ++i, Frame()) {
      const Vec2 moved = way * static_cast<float>(Device::Current().screenHeight * i) / static_cast<float>(frames);
      for (int finger = 0; finger < fingers; ++finger) {
        const Vec2 at = from + (finger == 0 ? moved : -moved);
        i == 0 ? Input::Current().Land(finger, at) : Input::Current().Move(finger, at);
        if (i == frames) Input::Current().Lift(finger);
      }
    }
  }
  // Films what comes next, with so many seconds between two pictures.
  void Film(double seconds) {
    m_isFilmed = true;
    m_every = seconds;
    m_next = Clock::Now();
  }
  bool Save() {  // false: something couldn't be pressed
    while (m_taken < Pictures) Frame();
    WriteFile("pictures/menu-" + m_name + ".png", m_sheet.ToPng());
    return m_isPlayed;
  }

 private:
  void Frame() {
    const bool isDue = m_isFilmed && m_taken < Pictures && Clock::Now() >= m_next;
    Window::SetDrawing(isDue);
    m_game.scene.Frames();
    if (!isDue) return;
    m_next += m_every;
    m_sheet.Add();
    ++m_taken;
  }

  const std::string m_name;
  TestGame m_game;
  PictureSheet m_sheet{Pictures};
  bool m_isFilmed = false, m_isPlayed = true;
  int m_taken = 0;
  double m_every = 0, m_next = 0;
};

struct Film {
  const char* name;
  void (*play)(Menus&);
};
constexpr Film Films[] = {
    {"settings",
     [](Menus& menus) {
       menus.Tap("buttonSettings");
       menus.Tap("controlsTab");
       menus.Film(0.05);
       menus.Tap("row3/autoShoot");
       menus.Run(0.2);
       menus.Tap("camerSens/steps/more");
     }},
    {"drop-down",
     [](Menus& menus) {
       Gui().Show("StartBattleDialog");
       menus.Run(1);
       menus.Film(0.034);
       menus.Tap("dropdownMode");
     }},
    {"tuning",
     [](Menus& menus) {
       Gui().Show("SettingsScreen");
       menus.Run(1);
       Scenes::FindNamed("_search")->Find<InputField>()->changed.Raise("outline");
       menus.Run(1);
       menus.Film(0.05);
       menus.Tap("OptionSwitch");
     }},
    {"console",
     [](Menus& menus) {
       Gui().Show("ConsoleView");
       menus.Run(1);
       for (int i = 0; i < 60; ++i) Log::Write(LogType::Log, "Message " + std::to_string(i));
       menus.Film(0.1);
       menus.Drag("_list", {0, -0.3f}, 0.2);
     }},
    {"figure",
     [](Menus& menus) {
       menus.Tap("market");
       menus.Tap("skinsTab");
       menus.Film(0.25);
       menus.Drag("mirror", {0.2f, 0}, 0.7);
       menus.Drag("mirror", {0, 0.3f}, 0.7, /*withTwo=*/true);
     }},
    {"market",
     [](Menus& menus) {
       menus.Tap("market");
       menus.Tap("resourcesTab");
       StoreItemsList offers = Model().ShopItems();
       const auto few = offers.Items;
       for (int more = 0; more < 4; ++more) offers.Items.insert(offers.Items.end(), few.begin(), few.end());
       ServerHandlers::OnEvent("prem_store", WriteJson(offers));
       menus.Run(0.5);
       menus.Film(0.12);
       menus.Drag("_offers", {-0.3f, 0}, 0.2);
     }},
    {"offer",
     [](Menus& menus) {
       menus.Tap("market");
       menus.Tap("weaponsTab");
       ServerHandlers::OnEvent("prem_store", R"({"items": [{"cdh_key": "a", "cat": 4, "price": {"h": 15},
           "bucket": {"name": "Hazard", "desc": "Paint", "items": [{"type_id": 3, "value": "1:5"}]},
           "style": "{\"e\":[{\"p\":0,\"t\":0,\"s\":264,\"v\":\"spray\"},{\"p\":1,\"t\":1,\"s\":50,\"v\":\"15\"}]}"}]})");
       menus.Run(0.5);
       menus.Film(0.4);
       menus.Tap("_item/card");
     }},
    {"pass",
     [](Menus& menus) {
       menus.Tap("aside/pass");
       menus.Film(0.08);
       menus.Drag("strip", {-0.2f, 0}, 0.2);
     }},
    {"wardrobe",
     [](Menus& menus) {
       menus.Tap("wardrobe");
       menus.Tap("bodyPartsTogglers2");
       menus.Film(0.1);
       menus.Drag("_contentLayout", {0, 0.3f}, 0.2);
     }},
    {"way-back",
     [](Menus& menus) {
       menus.Tap("wardrobe");
       menus.Film(0.09);
       menus.Tap("_backButton");
     }},
    {"gear",
     [](Menus& menus) {
       menus.Tap("_rightBlockGroup/_battleButton");
       menus.Film(0.06);
       menus.Tap("_weaponSlotsViews1");
     }},
    {"new-weapon",
     [](Menus& menus) {
       menus.Tap("_rightBlockGroup/_battleButton");
       menus.Film(0.3);
       FindController<WeaponView>()->ShowWeapon(*WeaponConfigs().Find(3), {.isNewWeapon = true});
     }},
    {"wave",
     [](Menus& menus) {
       LobbyFriend eve;
       menus.Run(1);
       eve.StandBefore(FindController<LobbyPlayerController>()->Object());
       menus.Run(1);
       menus.Film(0.3);
       FindController<LobbyEmojiController>()->Emote(EmotionType::Wave);
       menus.Run(3);
     }},
    {"dialog",
     [](Menus& menus) {
       menus.Film(0.034);
       Gui().Show<SimpleDialog>()->InitDelayedYesNoDialog({.title = "", .text = "leave_battle_warning"},
                                                          SimpleDialogButton::Yes, "yes_button");
     }},
};

}  // namespace

int main(int count, char** words) {
  const std::string wanted = count > 1 ? words[1] : "all";
  int width = 1280, height = 720;
  if (count > 2) std::sscanf(words[2], "%dx%d", &width, &height);
  std::filesystem::create_directory("pictures");
  bool isPlayed = true;
  for (const Film& film : Films) {
    if (wanted != "all" && wanted != film.name) continue;
    Menus menus(film.name, width, height);
    film.play(menus);
    isPlayed &= menus.Save();
  }
  return ExitCode(isPlayed);
}
