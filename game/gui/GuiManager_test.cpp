// Views come and go with their real templates and animations; the screens are stand-ins without content.
#include <gtest/gtest.h>

#include <sstream>

#include "engine/assets/Asset.h"
#include "engine/input/Input.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/gui/BusyToken.h"
#include "game/gui/Canvases.h"
#include "game/gui/Modal.h"
#include "game/gui/ScreenMessage.h"
#include "game/gui/SimpleDialog.h"
#include "game/startup/ServiceTables.h"
#include "game/startup/content/IResourceManager.h"

namespace game {

struct LobbyScreen : GuiController {};
struct ProfileScreen : GuiController {};
struct LobbyFooter : GuiController {};
struct ChangeNameDialog : GuiController {};
struct StartBattleDialog : GuiController {};
struct MarketScreen : GuiController {
  void OnCreate() override { ++made; }
  static inline int made = 0;
};
static const Registered<LobbyScreen> r1;
static const Registered<ProfileScreen> r2;
static const Registered<LobbyFooter> r3;
static const Registered<ChangeNameDialog> r4;
static const Registered<StartBattleDialog> r5;
static const Registered<MarketScreen> r6;

namespace {

struct SpecialButton : engine::Button {};
const Registered<SpecialButton> registeredButton("SpecialButton");

struct BuiltIn : Tracked, IResourceManager {
  Tracked* Find(std::string_view path, Extensions, Fits fits) override { return LoadResource(path, fits); }
  void FindPacked(std::string_view, Extensions, Fits, std::function<void(Tracked*)>) override {}
};
constexpr IServiceInitializer Services[] = {GuiManagerInit,
                                            [](IIoC& ioc) { ioc.Register<IResourceManager, BuiltIn>(); }};

struct Gui : testing::Test {
  Gui() {
    for (const char* path : {"Screens/LobbyScreen", "Screens/ProfileScreen", "Screens/LobbyFooter",
                             "Dialogs/ChangeNameDialog", "Dialogs/StartBattleDialog", "Screens/MarketScreen"}) {
      const std::string type = std::string(path).substr(std::string(path).find('/') + 1);
      const std::string kept = type == "MarketScreen" ? " _dontDestroyWhenClose=true" : "";
      TestScene::Put("Gui/" + std::string(path) + ".ui",
                     type + " View " + type + " _useAnimators=true" + kept + "\n  body center 600x300 Image\n");
    }
    scene.emplace("[]", "build/content");
    ControllersManager::Init();
    Broadcaster::Init();
    TheGame::SetServices(Services);
    canvas = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
    Listen();
    scene->Frames();
  }

  IGuiManager& Manager() { return *TheGame::ioc().getClass<IGuiManager>(); }
  void Listen() {
    Manager().OnGuiStackChanged +=
        [this](GuiControllerBase& view, bool opened) { story += (opened ? "+" : "-") + NameOf(view) + " "; };
  }
  std::string Story() { return std::exchange(story, {}); }
  std::string Errors() {
    std::istringstream log(scene->Log());
    std::string errors;
    for (std::string line; std::getline(log, line);) {
      if (line.starts_with("Error") || line.starts_with("Exception")) errors += line + "\n";
    }
    return errors;
  }
  // What a player sees, from back to front; "|" is the backdrop.
  std::string Seen() {
    std::map<int, std::string> layers;
    for (const SceneObject* child : canvas->Children()) {
      const Ref<Canvas> own = child->Find<Canvas>();
      const UiRect* rect = RectOf(*child);
      if (!child->IsActive() || !rect || (own && !own->IsEnabled()) || rect->AnchoredPosition().x > 0) continue;
      layers[own ? own->sortingOrder : 0] += (child->Find<Modal>() ? "|" : child->name) + " ";
    }
    std::string seen;
    for (const auto& [order, names] : layers) seen += names;
    return seen;
  }
  void Settle() { scene->Run(0.6); }
  void PressBack() {
    Input::Current().Press(KeyCode::Escape, true);
    scene->Frames();
    Input::Current().Press(KeyCode::Escape, false);
    Settle();
  }
  void Tap(Vec2 at) {
    Input::Current().Tap(at);
    scene->Frames(3);
  }

  std::optional<TestScene> scene;
  Ref<SceneObject> canvas;
  std::string story;
};

TEST_F(Gui, ScreensReplaceEachOtherUnderTheOverlay) {
  Manager().Show<LobbyFooter>(DisplayMode::Persistent);
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen LobbyFooter ");
  Manager().Show<ProfileScreen>(DisplayMode::Screen);
  scene->Frames();
  EXPECT_EQ(Seen(), "LobbyScreen ProfileScreen LobbyFooter ") << "the old one fades";
  Settle();
  EXPECT_EQ(Seen(), "ProfileScreen LobbyFooter ");
  EXPECT_EQ(Story(), "+LobbyFooter +LobbyScreen +ProfileScreen -LobbyScreen ");
  EXPECT_EQ(Errors(), "");
}

TEST_F(Gui, DialogsStandOverTheirBackdropAndComeBack) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Manager().Show<ChangeNameDialog>(DisplayMode::Dialog);
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen | ChangeNameDialog ");
  Manager().Show<StartBattleDialog>();
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen | StartBattleDialog ");
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen | ChangeNameDialog ");
  Manager().Show<StartBattleDialog>(DisplayMode::DialogHideScreen);
  Settle();
  EXPECT_EQ(Seen(), "| StartBattleDialog ");
  Tap({10, 10});
  Settle();
  EXPECT_EQ(Seen(), "| ChangeNameDialog ");
  Manager().Show<StartBattleDialog>(DisplayMode::DialogCloseOthers);
  Settle();
  EXPECT_EQ(Seen(), "| StartBattleDialog ");
  Tap({10, 10});
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  EXPECT_EQ(Errors(), "");
}

TEST_F(Gui, BackKeyOffersToQuitWhenNobodyTakesIt) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen | SimpleDialog ");
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  Manager().DisableBackButtonProcessing(true);
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen ");
}

TEST_F(Gui, AnAnswerCountsOnce) {
  const Ref<SimpleDialog> dialog = Manager().Show<SimpleDialog>();
  dialog->InitYesNoDialog({.title = "Leave?", .text = "{0} waits", .arguments = {"Ann"}});
  dialog->OnYesCallback += [this] { story += "yes "; };
  dialog->OnCloseCallback += [this] { story += "close "; };
  dialog->OnClosed += [this] { story += "gone "; };
  Settle();
  Story();
  EXPECT_EQ(TapOn("SimpleDialog/mainFrame/_commonBlock/buttonsGroup/_yesButton"), "");
  scene->Frames(3);
  dialog->OnYes();
  Settle();
  EXPECT_EQ(Story(), "yes close gone -SimpleDialog ");
}

TEST_F(Gui, WhoeverClosesADialogItsEndIsTold) {
  const std::vector<std::function<void()>> ways = {
      [&] { Manager().CloseAll(); },
      [&] { Manager().CloseAllDialogs(); },
      [&] { Manager().Close<SimpleDialog>(); },
      [&] { Manager().ImmediatelyCloseAllExcept({}); },
      [&] { Manager().Show<ChangeNameDialog>(DisplayMode::DialogCloseOthers); },
      [&] { Manager().TryGet<SimpleDialog>()->Object().SetActive(false), Manager().CloseAllDialogs(); },
      [&] { Manager().Close<SimpleDialog>(), Manager().CloseAll(); },
      [&] { TheGame::ioc().RemoveAll(); },
  };
  for (const auto& close : ways) {
    int ends = 0;
    Manager().Show<SimpleDialog>()->OnClosed += [&ends] { ++ends; };
    Settle();
    close();
    Settle();
    EXPECT_EQ(ends, 1) << "way " << &close - ways.data();
    EXPECT_FALSE(Scenes::Find<SimpleDialog>()) << "way " << &close - ways.data();
  }
}

TEST_F(Gui, AResetLeavesNothingBehind) {
  for (int i = 0; i < 3; ++i) Manager().Show<SimpleDialog>(DisplayMode::Dialog);
  scene->Frames(3);
  TheGame::ioc().RemoveAll();
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  PressBack();
  EXPECT_EQ(Scenes::FindAll<SimpleDialog>().size(), 1u) << "only the new manager hears the key";
  EXPECT_EQ(Errors(), "");
}

TEST_F(Gui, AScreenClosedWhileItOpensIsGone) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  scene->Frames(3);
  Manager().TryGet<LobbyScreen>()->Close();
  scene->Frames(2);
  EXPECT_EQ(Seen(), "");

  const Ref<MarketScreen> kept = Manager().Show<MarketScreen>(DisplayMode::Screen);
  Settle();
  kept->Close();
  scene->Frames(2);
  EXPECT_EQ(Manager().Show<MarketScreen>(DisplayMode::Screen), kept) << "it comes back while it goes";
  Settle();
  EXPECT_EQ(Seen(), "MarketScreen ");
  EXPECT_EQ(MarketScreen::made, 1);
}

TEST_F(Gui, WhatHasNoTemplateChangesNothing) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Story();
  struct Unknown : GuiController {};
  EXPECT_FALSE(Manager().Show<Unknown>(DisplayMode::Screen));
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  EXPECT_EQ(Story(), "");
  EXPECT_EQ(Errors(), "Error: No prefab for Unknown specified in GuiMap\n");
}

TEST_F(Gui, MessagesPassAndWaitingIsShown) {
  for (const char* text : {"1", "2", "3", "4", "5", "6"}) Manager().ShowMessage(text);
  scene->Run(0.5);
  std::string lines;
  for (const Ref<MessageElement>& line : Scenes::FindAll<MessageElement>()) {
    lines += line->Object().FindInChildren<Text>()->text;
  }
  EXPECT_EQ(lines, "23456");
  scene->Run(5);
  EXPECT_TRUE(Scenes::FindAll<MessageElement>().empty());

  {
    BusyToken first("Buying"), second = std::move(first);
    const BusyToken third("Selling");
    second = BusyToken();
    EXPECT_TRUE(Scenes::Find<ConnectionElement>());
  }
  EXPECT_FALSE(Scenes::Find<ConnectionElement>());
}

}  // namespace
}  // namespace game
