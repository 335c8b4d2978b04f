// SimpleDialog, ScreenMessage, the backdrop and all animations are the real ones; other views are stand-ins.
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "game/gui/TestGui.h"
#include "game/gui/buttons/ButtonsController.h"
#include "game/gui/buttons/SpecialButton.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/gui/dialogs/ScreenMessage.h"
#include "game/gui/dialogs/SimpleDialog.h"

namespace game {

struct LobbyScreen : GuiController {};
struct ProfileScreen : GuiController {};
struct LobbyFooter : GuiController {};
struct ChangeNameDialog : GuiController {};
struct StartBattleDialog : GuiController {};
struct MarketScreen : GuiController {  // kept when it closes, as its template says
  void OnCreate() override { ++made; }
  static inline int made = 0;
};

namespace {

const Registered<LobbyScreen> lobbyScreen;
const Registered<ProfileScreen> profileScreen;
const Registered<LobbyFooter> lobbyFooter;
const Registered<ChangeNameDialog> changeNameDialog;
const Registered<StartBattleDialog> startBattleDialog;
const Registered<MarketScreen> marketScreen;

struct Gui : GuiTest {
  Gui() {
    MarketScreen::made = 0;
    Put("Screens/", "LobbyScreen");
    Put("Screens/", "ProfileScreen");
    Put("Screens/", "LobbyFooter");
    Put("Dialogs/", "ChangeNameDialog");
    Put("Dialogs/", "StartBattleDialog");
    Put("Screens/", "MarketScreen", " _dontDestroyWhenClose=true");
  }
  static void Put(const std::string& folder, const std::string& type, const std::string& settings = "") {
    TestScene::Put("Gui/" + folder + type + ".ui", type + " View " + type + " _useAnimators=true" + settings +
                                                       "\n  body center 600x300 Image SpecialButton\n");
  }
};

TEST_F(Gui, ScreensReplaceEachOtherUnderTheOverlay) {
  Manager().Show<LobbyFooter>(DisplayMode::Persistent);
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen LobbyFooter ");
  Manager().Show<ProfileScreen>(DisplayMode::Screen);
  scene.Frames();
  EXPECT_EQ(Seen(), "LobbyScreen ProfileScreen LobbyFooter ") << "the old one fades";
  Settle();
  EXPECT_EQ(Seen(), "ProfileScreen LobbyFooter ");
  EXPECT_EQ(Story(), "+LobbyFooter +LobbyScreen +ProfileScreen -LobbyScreen ");
  EXPECT_EQ(scene.Errors(), "");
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
  Manager().TryGet<ChangeNameDialog>()->IsModal = true;
  Tap({10, 10});
  Settle();
  EXPECT_EQ(Seen(), "| ChangeNameDialog ") << "which only its own buttons close";
  Manager().Show<StartBattleDialog>(DisplayMode::DialogCloseOthers);
  Settle();
  EXPECT_EQ(Seen(), "| StartBattleDialog ");
  Tap({10, 10});
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  EXPECT_EQ(scene.Errors(), "");
}

TEST_F(Gui, BackKeyOffersToQuitWhenNobodyTakesIt) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen | SimpleDialog ");
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  PressBack();
  Manager().Show<StartBattleDialog>();
  Settle();
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen ") << "what has opened meanwhile answers the question";
  PressBack();
  TestScene::Put("Scenes/Battle.scene", "[]");
  Scenes::Load("Battle", LoadMode::Additive);
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ") << "nobody is asked in the next scene";
  Manager().DisableBackButtonProcessing(true);
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  Manager().DisableBackButtonProcessing(true, 2);
  Manager().DisableBackButtonProcessing(false, 1);
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  Manager().DisableBackButtonProcessing(false, 2);
  PressBack();
  EXPECT_EQ(Seen(), "LobbyScreen | SimpleDialog ");
  EXPECT_EQ(TapOn("buttonsGroup/_okButton"), "");
  scene.Frames(2);
  EXPECT_TRUE(Engine::Current().IsQuitting());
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
  scene.Frames(3);
  dialog->OnYes();
  Settle();
  EXPECT_EQ(Story(), "yes close gone -SimpleDialog ");
}

TEST_F(Gui, AQuestionGoesWithWhatHasAskedIt) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Manager().Show<ChangeNameDialog>();
  Manager().Show<SimpleDialog>(DisplayMode::Dialog);
  Manager().Show<SimpleDialog>(DisplayMode::Dialog);
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ChangeNameDialog | SimpleDialog SimpleDialog ");
  Manager().Close<ChangeNameDialog>();
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  Manager().Show<SimpleDialog>();
  Manager().Show<SimpleDialog>(DisplayMode::Dialog)->IsOfSystem = true;
  Manager().ImmediatelyCloseAllExcept({NameOf<SimpleDialog>()});
  Settle();
  EXPECT_EQ(Seen(), "| SimpleDialog ") << "a lost connection must still be told";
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

TEST_F(Gui, WhatIsOnItsWayOutIsClosedAtOnceToo) {
  const Ref<SimpleDialog> dialog = Manager().Show<SimpleDialog>();
  Settle();
  dialog->Close();
  scene.Frames(2);
  EXPECT_EQ(Seen(), "| SimpleDialog ") << "it still fades";
  Manager().CloseAll({}, /*animate=*/false);
  scene.Frames();
  EXPECT_EQ(Seen(), "") << "or it could open something in the next scene";
}

TEST_F(Gui, AResetLeavesNothingBehind) {
  for (int i = 0; i < 3; ++i) Manager().Show<SimpleDialog>(DisplayMode::Dialog);
  scene.Frames(3);
  TheGame::ioc().RemoveAll();
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  PressBack();
  EXPECT_EQ(Scenes::FindAll<SimpleDialog>().size(), 1u) << "only the new manager hears the key";

  TestScene::Put("Scenes/Loading.scene", "[]");
  Scenes::Loaded() += [](const Scene&, LoadMode) { TheGame::ioc().RemoveAll(); };
  PressBack();
  PressBack();
  Scenes::Load("Loading", LoadMode::Additive);
  Settle();
  EXPECT_EQ(Seen(), "") << "also while somebody is asked whether to quit";
  EXPECT_EQ(scene.Errors(), "");
}

TEST_F(Gui, AScreenClosedWhileItOpensIsGone) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  scene.Frames(3);
  Manager().TryGet<LobbyScreen>()->Close();
  scene.Frames(2);
  EXPECT_EQ(Seen(), "");

  const Ref<MarketScreen> kept = Manager().Show<MarketScreen>(DisplayMode::Screen);
  Settle();
  kept->Close();
  scene.Frames(2);
  EXPECT_EQ(Manager().Show<MarketScreen>(DisplayMode::Screen), kept) << "it comes back while it goes";
  Settle();
  EXPECT_EQ(Seen(), "MarketScreen ");

  Manager().Show<ChangeNameDialog>(DisplayMode::DialogHideScreen);
  Manager().CloseAll();
  Settle();
  Manager().Show<MarketScreen>();
  Settle();
  EXPECT_EQ(Seen(), "| MarketScreen ") << "it was hidden when it went";
  EXPECT_EQ(TapOn("MarketScreen/body"), "") << "and deaf";
  EXPECT_EQ(MarketScreen::made, 1);
  ButtonsController::Instance().LockAllButtons(true);
  EXPECT_FALSE(kept->Object().FindInChildren<SpecialButton>()->IsEnabled()) << "its buttons wait like all others";
}

TEST_F(Gui, NothingAnswersWhileAViewOpens) {
  Manager().Show<SimpleDialog>()->InitOkDialog({.title = "Hello"});
  scene.Frames(3);
  const char* const ok = "buttonsGroup/_okButton";
  EXPECT_EQ(TapOn(ok), "buttonsGroup/_okButton is not interactable");
  EXPECT_EQ(Scenes::FindNamed("_okButton")->Find<Graphic>()->Tint().a, 1) << "without turning grey for a moment";
  Settle();
  EXPECT_EQ(TapOn(ok), "");
}

TEST_F(Gui, NothingAnswersWhileScreensComeAndGo) {
  Make("Corner bottomleft 0,0 100x100 Image Button\n");
  const auto expectToWait = [this](const char* when) {
    scene.Frames(3);
    EXPECT_EQ(TapOn("Corner"), "Corner is not interactable") << when;
    Settle();
    EXPECT_EQ(TapOn("Corner"), "") << when;
  };
  for (const char* screen : {"LobbyScreen", "ProfileScreen", "MarketScreen"}) {
    Manager().Show(screen, DisplayMode::Screen);
    expectToWait(screen);
  }
  Manager().CloseAll();
  EXPECT_EQ(TapOn("MarketScreen/body"), "MarketScreen/body is not interactable") << "not even in the same frame";
  expectToWait("as the last one goes");
}

TEST_F(Gui, ASlowFrameSwallowsNoOpening) {
  const Ref<SimpleDialog> dialog = Manager().Show<SimpleDialog>();
  scene.Frames();
  Engine::Current().Step(0.5);
  EXPECT_LT(dialog->Group()->Alpha(), 1);
  Settle();
  EXPECT_EQ(dialog->Group()->Alpha(), 1);
}

TEST_F(Gui, WhatHasNoTemplateChangesNothing) {
  Manager().Show<LobbyScreen>(DisplayMode::Screen);
  Story();
  struct Unknown : GuiController {};
  EXPECT_FALSE(Manager().Show<Unknown>(DisplayMode::Screen));
  Settle();
  EXPECT_EQ(Seen(), "LobbyScreen ");
  EXPECT_EQ(Story(), "");
  EXPECT_EQ(scene.Errors(), "Error: No prefab for Unknown specified in GuiMap\n");
}

TEST_F(Gui, MessagesPassAndWaitingIsShown) {
  for (const char* text : {"1", "2", "3", "4", "5", "6"}) Manager().ShowMessage(text);
  scene.Run(0.5);
  std::string lines;
  for (const Ref<MessageElement>& line : Scenes::FindAll<MessageElement>()) {
    lines += line->Object().FindInChildren<Text>()->text;
  }
  EXPECT_EQ(lines, "23456");
  scene.Run(5);
  EXPECT_TRUE(Scenes::FindAll<MessageElement>().empty());

  {
    BusyToken first("Buying"), second = std::move(first);
    const BusyToken third("Selling");
    second = BusyToken();
    ASSERT_TRUE(Scenes::Find<ConnectionElement>());
  }
  {
    const BusyToken token("Buying");
    EXPECT_EQ(Scenes::Find<ConnectionElement>()->Object().FindInChildren<Text>()->text, "Buying");
  }
  EXPECT_FALSE(Scenes::Find<ConnectionElement>());
  Manager().ShowConnection(true, "Buying");
  Manager().CloseAll();
  Settle();
  Manager().ShowConnection(false);
  Manager().ShowConnection(true, "Selling");
  EXPECT_TRUE(Scenes::Find<ConnectionElement>()) << "whoever closed the first one";
}

TEST_F(Gui, NobodyGoesBackFromAScreenThatWaits) {
  Manager().Show<StartBattleDialog>(DisplayMode::DialogAddFront);
  Settle();
  std::optional<BusyToken> busy("Buying");
  PressBack();
  EXPECT_EQ(Story(), "+StartBattleDialog +ScreenMessage ");
  Manager().Show<SimpleDialog>()->InitOkDialog({});
  Settle();
  EXPECT_EQ(TapOn("_okButton"), "") << "what tells of a fault stands in front of the curtain";
  Settle();
  EXPECT_EQ(Story(), "+SimpleDialog -SimpleDialog ");
  busy.reset();
  PressBack();
  EXPECT_EQ(Story(), "-StartBattleDialog ");
}

}  // namespace
}  // namespace game
