// What one sees of the menus after each tap of somebody who tries them all.
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/testing/StoredPicture.h"
#include "engine/ui/Hand.h"
#include "engine/ui/UiRect.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/EndBattleScene.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Pushed.h"
#include "game/screens/RewardScreen.h"
#include "tests/LobbyFriend.h"
#include "tests/TestGame.h"

namespace game {
namespace {

class Visitor {
 public:
  // The sheet has room for so many pictures.
  Visitor(const char* account, int pictures) : m_sheet(pictures), m_left(pictures) {
    Device::Current().language = "English";
    Window::Open(Output::Memory, 1280, 720);
    Window::SetDrawing(false);
    m_game.StartWithServers({.account = account, .countdown = 60});
    EXPECT_TRUE(
        m_game.scene.RunUntil([] { return Scenes::Find<LobbyScreen>() && Scenes::Find<LobbyPlayerController>(); }, 60));
    Run(3);
  }

  void Run(double seconds) { m_game.scene.Run(seconds); }
  // Taps one after the other, and looks where each leads that isn't in brackets. "_item/card:2" is the second of that name;
  // at "close~" things still move.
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
    }
  }
  // With a finger from its middle; parts of the screen's height.
  void Drag(std::string_view what, Vec2 way) {
    constexpr int Steps = 12;
    const auto corners = RectOf(*Scenes::FindNamed(what))->WorldCorners();
    const Vec2 from = (corners[0] + corners[2]) * 0.5f;
    Input::Current().Land(1, from);
    for (int i = 1; i <= Steps; ++i, m_game.scene.Frames())
      Input::Current().Move(1, from + way * float(Device::Current().screenHeight * i) / float(Steps));
    Input::Current().Lift(1);
    Run(0.2);
    Look("dragged " + std::string(what));
  }
  void Look(const std::string& name) {
    ASSERT_GT(m_left--, 0) << "the sheet is full before " << name;
    Window::SetDrawing(true);
    m_game.scene.Frames();
    m_sheet.Add(name);
    Window::SetDrawing(false);
  }
  void Compare(const char* file) {
    EXPECT_EQ(m_left, 0) << "pictures are missing";
    ExpectStoredSheet(file, m_sheet);
  }

 private:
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

  TestGame m_game;
  PictureSheet m_sheet;
  int m_left;
};

TEST(Menus, LookAsStoredToWhoSpendsGems) {
  Visitor ann("player", 34);
  ann.Look("lobby");
  ann.Try("profile/buttonAvatar page/avatar AvatarTile:3 choice/ok (_backButton)");
  ann.Try("profile/name (frame/close) aside/pass (_backButton)");
  ann.Try("buttonSettings (controlsTab) (row3/autoShoot) camerSens/steps/more graphicsTab (quality/medium)");
  ann.Try("(commonTab) graphicsTab (quality/low) soundTab socialTab (_backButton)");
  ann.Try("_lobbyView/market _item/card:1 StoreItemDescriptionDialog/frame/buy _okButton");
  ann.Try("offersTab (_item/buy:1) (_closeButton) skinsTab _item/card:2 (_item/buy:1) _okButton");
  ann.Try("weaponsTab _item/card:1 (StoreItemDescriptionDialog/frame/buy) _okButton");
  ann.Try("(skinsTab) _item/buy:1 (_okButton)");  // there aren't enough left
  ServerHandlers::OnEvent("prem_store", R"({"items": [{"cdh_key": "gone", "cat": 2, "price": {"h": 1},
      "bucket": {"name": "Ghost", "desc": "a ghost"}, "style": "{\"e\": [{\"p\": 1, \"t\": 1, \"s\": 40, \"v\": \"1\"}]}"}]})");
  ann.Try("(resourcesTab) (_item/buy:1) _okButton _okButton (_backButton)");
  ann.Try(
      "menu/wardrobe _item:2 useButton (bodyPartsTogglers2) _item:3 bodyPartsTogglers1 bodyTypeToggle (_backButton)");
  ann.Try("_resourcesView/soft");
  ann.Compare("tests/pictures/menus-gems.png");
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
  // His last battle has brought it, and he has closed the game before it was told.
  PlayerPrefsWrapper::SetInt("ToldLevel_" + Profile().Id(), Profile().PlayerDynamicInfo().Level - 1);
  rita.Try("_backButton");
  rita.Run(2);
  rita.Look("what the level brings");
  rita.Compare("tests/pictures/menus-arms.png");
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
  vera.Compare("tests/pictures/menus-all.png");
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
  rita.Compare("tests/pictures/menus-reward.png");
}

TEST(Menus, LookAsStoredOnAFastMachineAndWhileTheyMove) {
  Visitor max("player", 8);
  max.Try("(buttonSettings) (graphicsTab) (quality/high) (_backButton) menu/wardrobe (_backButton) menu/weapons");
  max.Try("(_backButton) profile/name~ frame/close~ _lobbyView/market _battleButton _backButton~");
  max.Look("lobby");
  max.Compare("tests/pictures/menus-high.png");
}

}  // namespace
}  // namespace game
