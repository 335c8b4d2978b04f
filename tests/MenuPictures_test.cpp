// What each tap brings to somebody who tries all menus.
#include <gtest/gtest.h>

#include <algorithm>
#include <regex>
#include <set>
#include <sstream>

#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/testing/StoredPicture.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/drawing/DrawingBuilder.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/EndBattleScene.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Pushed.h"
#include "game/screens/RewardScreen.h"
#include "tests/Ears.h"
#include "tests/LobbyFriend.h"
#include "tests/Mimic.h"
#include "tests/OtherContent.h"
#include "tests/TestClient.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Notes what pictures don't show: what one hears, feels and newly reads with each deed, and what the servers are told.
class Diary : public Tracked {
 public:
  Diary(TestServer& meta, Recorder& room) : m_meta(meta), m_room(room) {
    Engine::Current().At(Phase::Send) += {this, &Diary::Listen};
    Device::Current().vibrate = [this](int milliseconds) { m_heard += " buzz " + std::to_string(milliseconds); };
  }
  void Note(const std::string& deed) {
    static const std::regex number("match-[0-9a-f]+");
    m_text += deed + "\n";
    Add("  hears", std::exchange(m_heard, {}));
    std::istringstream asked(std::exchange(m_meta.heard, {}));
    for (std::string line; std::getline(asked, line);)
      if (line.find("photon_status") == line.npos) Add("  asks ", std::regex_replace(line, number, "match"));
    for (const Recorder::Said& said : std::exchange(m_room.said, {}))
      if (Op(said.packet.front()) < Op::Clock) Add("  says ", PacketText(said.packet));
    Add("  reads", NewWords());
  }
  const std::string& Story() const { return m_text; }

 private:
  void Add(const char* how, const std::string& what) {
    if (!what.empty()) m_text += how + what + "\n";
  }
  void Listen() {
    for (const Voice* voice : m_ears.Hear()) m_heard += " " + voice->clip->name;
  }
  std::string NewWords() {
    static const std::regex clock("\\d:\\d\\d");
    std::string words;
    std::set<std::string> read;
    for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn()) {
      const auto* text = dynamic_cast<const Text*>(drawn.graphic.Get());
      if (!text || text->text.empty() || std::regex_search(text->text, clock)) continue;
      if (read.insert(text->text).second && !m_read.contains(text->text)) words += " | " + text->text;
    }
    m_read = std::move(read);
    return words;
  }

  TestServer& m_meta;
  Recorder& m_room;
  Ears m_ears;
  std::string m_text, m_heard;
  std::set<std::string> m_read;  // the texts that were there as the last deed ended
};

class Visitor {
 public:
  // `pictures`: how many the sheet has room for.
  Visitor(const char* account, int pictures)
      : m_meta(std::make_shared<TestServer>(backend::MetaSettings{.content = SameGuns(m_data.Path() / "content"),
                                                                  .data = m_data.Path(),
                                                                  .account = account,
                                                                  .countdown = 60})),
        m_sheet(pictures), m_left(pictures) {
    Window::Open(Output::Memory, 1280, 720);
    Window::SetDrawing(false);
    Servers::Set("meta", m_meta);
    Servers::Set("rooms", m_room);
    m_game.Start();
    Engine::Current().At(Phase::Animate) += [this] {
      if (!seesLobbysButtons) HideLobbysButtons();
    };
    Arrive();
    m_diary.Note("comes");
  }
  void Arrive() {
    EXPECT_TRUE(m_game.scene.RunUntil(
        [] {
          const bool isNew = TheGame::ioc().containClass<IGuiManager>() && Gui().LastOpenedGui() == "FirstLoginScreen";
          return isNew || (Scenes::Find<LobbyScreen>() && Scenes::Find<LobbyPlayerController>());
        },
        60));
    Run(3);
  }

  // Whether one sees the buttons that stand only in the lobby. One visitor does. To the others they are invisible, but
  // can be pressed, so that a change to them renews only one sheet.
  bool seesLobbysButtons = false;

  void Run(double seconds) { m_game.scene.Run(seconds); }
  // Taps the named things one after the other, and takes a picture after each that isn't in brackets. "_item/card:2" is
  // the second of that name; after "close~" the picture shows things that still move.
  void Try(const char* way) {
    std::istringstream taps(way);
    for (std::string tap; taps >> tap;) {
      const bool isLookedAt = !tap.starts_with('(');
      if (!isLookedAt) tap = tap.substr(1, tap.size() - 2);
      const bool isMoving = tap.ends_with('~');
      if (isMoving) tap.pop_back();
      EXPECT_EQ(TapOnOne(tap), "") << way;
      Run(isMoving ? 0.1 : 1.5);
      if (isLookedAt) Look(std::string(way) + ", at " + tap);
      if (isMoving) Run(1.5);
      m_diary.Note(tap);
    }
  }
  // Pushes the stick `way` pixels from its middle, and takes a picture while the player walks.
  void Walk(Vec2 way) {
    constexpr Vec2 Thumb{200, 200};
    Input::Current().Land(1, Thumb);
    m_game.scene.Frames(2);
    Input::Current().Move(1, Thumb + way);
    Run(0.7);
    Look("walks");
    Input::Current().Lift(1);
  }
  // Drags with a finger from the middle of `what`. `way`: parts of the screen's height.
  void Drag(std::string_view what, Vec2 way) {
    Drag(MiddleOf(*Scenes::FindNamed(what)), way);
    Look("dragged " + std::string(what));
  }
  void Drag(Vec2 from, Vec2 way) {
    constexpr int Steps = 12;
    Input::Current().Land(1, from);
    for (int i = 1; i <= Steps; ++i, m_game.scene.Frames())
      Input::Current().Move(1, from + way * float(Device::Current().screenHeight * i) / float(Steps));
    Input::Current().Lift(1);
    Run(0.2);
  }
  void Look(const std::string& name) {
    ASSERT_GT(m_left--, 0) << "the sheet is full before " << name;
    Window::SetDrawing(true);
    m_game.scene.Frames();
    m_sheet.Add(name);
    Window::SetDrawing(false);
  }
  void Compare(const std::string& name) {
    EXPECT_EQ(m_left, 0) << "pictures are missing";
    ExpectStoredSheet("tests/pictures/" + name + ".png", m_sheet);
    m_diary.Note("leaves");
    ExpectStored(
        "tests/pictures/" + name + ".txt", [&] { return m_diary.Story(); },
        [&](const std::string& before) { ExpectSameStory(before, m_diary.Story()); });
  }

 private:
  static void HideLobbysButtons() {
    for (const char* name : {"groupsToHide1", "market"}) {
      const Ref<SceneObject> buttons = Scenes::FindNamed(name);
      if (!buttons) continue;
      const Ref<CanvasGroup> group = buttons->Find<CanvasGroup>();
      (group ? *group : buttons->Add<CanvasGroup>()).SetAlpha(0);
    }
  }
  static std::string TapOnOne(const std::string& path) {
    const std::size_t colon = path.find(':');
    if (colon == path.npos) return TapOn(path);
    int number = std::atoi(&path[colon + 1]);
    for (const Ref<UiRect>& rect : Scenes::FindAll<UiRect>()) {
      if (!rect->Object().Path().ends_with("/" + path.substr(0, colon)) || --number > 0) continue;
      engine::Tap(rect->Object());
      return CanTap(rect->Object()) ? "" : path + " can't be touched";
    }
    return path + " is nowhere";
  }

  const TemporaryFolder m_data;
  const std::shared_ptr<TestServer> m_meta;
  const std::shared_ptr<Recorder> m_room = std::make_shared<Recorder>();
  TestGame m_game;
  Diary m_diary{*m_meta, *m_room};
  PictureSheet m_sheet;
  int m_left;
};

TEST(Menus, LookAsStoredToWhoSpendsGems) {
  Visitor ann("player", 33);
  ann.Try("profile/buttonAvatar page/avatar AvatarTile:3 choice/ok (_backButton)");
  ann.Try("profile/name (frame/close) aside/pass (_backButton)");
  ann.Try("buttonSettings (controlsTab) (row2/autoShoot) camerSens/steps/more graphicsTab (quality/medium)");
  ann.Try("(commonTab) graphicsTab (quality/low) soundTab socialTab (_backButton)");
  ann.Try("_lobbyView/market _item/card:1 StoreItemDescriptionDialog/frame/buy _okButton");
  ann.Try("offersTab (_item/buy:1) (_closeButton) skinsTab _item/card:2 (_item/buy:1) _okButton");
  ann.Try("weaponsTab _item/card:1 (StoreItemDescriptionDialog/frame/buy) _okButton");
  ann.Try("(skinsTab) _item/buy:1 (_okButton)");  // there isn't enough money left
  ServerHandlers::OnEvent("prem_store", R"({"items": [{"cdh_key": "gone", "cat": 2, "price": {"h": 1},
      "bucket": {"name": "Ghost", "desc": "a ghost"}, "style": "{\"e\": [{\"p\": 1, \"t\": 1, \"s\": 40, \"v\": \"1\"}]}"}]})");
  ann.Try("(resourcesTab) (_item/buy:1) _okButton _okButton (_backButton)");
  ann.Try(
      "menu/wardrobe _item:2 useButton (bodyPartsTogglers2) _item:3 bodyPartsTogglers1 bodyTypeToggle (_backButton)");
  ann.Try("_resourcesView/soft");
  ann.Compare("menus-gems");
}

TEST(Menus, LookAsStoredToWhoArmsHimself) {
  Visitor rita("regular", 20);
  rita.Try("menu/weapons LevelView:4 10 slots1/11 _upgradeButton slots2/30 _upgradeButton");
  rita.Drag("turning", {0.4f, 0});
  rita.Run(8);
  rita.Look("the gun has turned back");
  rita.Try("(equipButton) _weaponSlotsViews2/choice equipWeaponButton (_backButton)");
  rita.Try("_battleButton _switchHandsButton _weaponSlotsViews1 (_backButton) _cardsButton (_backButton)");
  rita.Try("_battleButton pendingStopButton (InventoryStartScreen/look) (_backButton)");
  rita.Look("back at the gear");
  // Her last battle has brought a new level, and she has closed the game before that was announced.
  PlayerPrefsWrapper::SetInt("ToldLevel_" + Profile().Id(), Profile().PlayerDynamicInfo().Level - 1);
  rita.Try("_backButton");
  rita.Run(2);
  rita.Look("what the level brings");
  rita.Compare("menus-arms");
}

TEST(Menus, LookAsStoredToWhoHasAll) {
  Visitor vera("veteran", 20);
  vera.Try("(menu/weapons) 10 _paintToggle PainterItem:3 _paintButton _openHideButton _openHideButton (_backButton)");
  vera.Try("(10) _paintToggle (_infoToggle) _backButton");
  vera.Drag("_arsenalScroll", {-0.5f, 0});
  vera.Try("(_backButton) menu/abilities");
  vera.Drag("_scrollRect", {-0.3f, 0});
  vera.Run(1);
  vera.Try("(_applyButton) (menu/wardrobe) _item:3 bodyPartsTogglers3 _item:3 useButton (_backButton)");
  {
    LobbyFriend eve;
    vera.Run(1);
    eve.StandBefore(FindController<LobbyPlayerController>()->Object());
    vera.Run(1);
    vera.Look("Eve");
    vera.Try("m_ActualButtonCanvasGroup/_scrollView entries/_nestedInteractions1");
  }
  vera.Run(3);
  vera.Try("buttonSettings developer");
  vera.Compare("menus-all");
}

TEST(Menus, LookAsStoredAfterABattle) {
  Visitor rita("regular", 3);
  auto result = std::make_unique<BattleFinishedData>();
  result->AllPlayers = {{}, {.Place = 1, .IsLocalPlayer = true}};
  result->Result = BattleFinishedData::MatchResult::Win;
  result->MatchReward = MatchReward{.StandardReward = {.HardExp = 30, .Soft = 70},
                                    .skin = {.sk_avatar = {3}, .sk_body = {2}, .sk_head = {2}, .sk_items = {3}},
                                    .FirstPlaceBonus = 20,
                                    .TotalPoints = 120};
  EndBattleScene::SetData(std::move(result));
  Gui().Show<RewardScreen>();
  rita.Run(0.5);
  rita.Look("reward");
  rita.Run(3);
  rita.Try("(again)");
  rita.Run(2);
  rita.Look("the same again");
  rita.Try("take");
  rita.Compare("menus-reward");
}

TEST(Menus, LookAsStoredOnAFastMachineAndWhileTheyMove) {
  Visitor max("player", 8);
  max.Try("(buttonSettings) (graphicsTab) (quality/high) (_backButton) menu/wardrobe (_backButton) menu/weapons");
  max.Try("(_backButton) profile/name~ frame/close~ _lobbyView/market _battleButton _backButton~");
  max.Look("lobby");
  max.Compare("menus-high");
}

TEST(Menus, LookAsStoredToWhoIsNew) {
  Visitor zoe("new", 16);
  zoe.seesLobbysButtons = true;
  zoe.Look("who am I?");
  zoe.Try("page/nameInputField bodyTypeToggle _item:2 applyButton pendingStopButton");
  FindController<IConnectionController>()->HardReconnect(false);
  zoe.Run(1);
  zoe.Arrive();
  zoe.Try("_battleButton (_cardsButton)");
  zoe.Drag("_scrollRect", {0.3f, 0});  // to an ability of another level
  zoe.Try("(_backButton) _backButton");

  zoe.Walk({0, 80});
  constexpr Vec2 Free{1000, 200};
  for (const float up : {0.6f, -1.2f}) {
    for (int i = 0; i < 3; ++i) zoe.Drag(Free, {0, up / 3});
    zoe.Look(up > 0 ? "the ceiling" : "the floor");
  }
  zoe.Run(5.5);
  LobbyFriend eve;
  zoe.Run(0.5);
  for (const Vec3 place : {Vec3(0, 0, 12), Vec3(0, 0, 6), Vec3(0.9f, 0, 1.4f)}) {
    eve.StandBefore(FindController<LobbyPlayerController>()->Object(), place);
    zoe.Run(0.7);
    zoe.Look("Eve");
  }
  eve.Wave();
  zoe.Run(0.7);
  zoe.Walk({-80, 0});
  zoe.Compare("menus-new");
}

}  // namespace
}  // namespace game
