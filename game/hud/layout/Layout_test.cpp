#include "engine/ui/Widgets.h"
#include "game/data/settings/IClientSettings.h"
#include "game/hud/TestHud.h"
#include "game/hud/layout/ElementDataCollection.h"
#include "game/input/Joystick.h"
#include "tests/Signs.h"

namespace game {
namespace {

TEST_F(HudTest, ControlsStandWhereThePlayerPutsThem) {
  IGuiManager& gui = *TheGame::ioc().getClass<IGuiManager>();
  Ref<GuiControllerBase> editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  const auto placeOf = [&](const char* path) { return MiddleOf(*editor->Object().FindChild(path)); };
  Input& hands = Input::Current();
  const UiRect& jump = *RectOf(screen->Container().buttonJump->Object());
  const Vec2 home = jump.AnchoredPosition(), size = jump.Size(), at = placeOf("m_Configurator/jump");
  hands.Land(1, at);
  battle.scene.Frames(2);
  for (int i = 1; i <= 10; ++i) {
    hands.Move(1, at + Vec2(-20, 30) * float(i));
    battle.scene.Frames();
  }
  hands.Lift(1);
  battle.scene.Frames(2);
  hands.Tap(placeOf("bar/apply"));
  battle.scene.Run(1);
  EXPECT_LT(jump.AnchoredPosition().x, home.x - 100);
  EXPECT_GT(jump.AnchoredPosition().y, home.y + 150);
  EXPECT_EQ(jump.Size(), size);
  EXPECT_TRUE(hands.cursorLocked) << "one plays on";
  EXPECT_TRUE(IsSeen("thumbs/_canvasBattleControlls/pages/battlePage/uIButtonsVisibilityController/pads/buttonJump"));

  const Vec2 chosen = jump.AnchoredPosition();
  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  editor->Object().FindChild("m_Configurator/jump")->SetPosition({500, 500, 0});
  hands.Tap(placeOf("bar/back"));
  battle.scene.Run(1);
  Broadcaster::Raise(ButtonsConfigurationChanged{});
  EXPECT_EQ(jump.AnchoredPosition(), chosen) << "who goes back has changed nothing";

  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  editor->Object().FindChild("m_Configurator/jump")->SetPosition({5000, -900, 0});
  hands.Tap(placeOf("bar/apply"));
  battle.scene.Run(1);
  EXPECT_EQ(jump.AnchoredPosition(), jump.Size() * Vec2(-0.5f, 0.5f))
      << "what was dragged off the screen can be reached";

  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  editor->Object().FindChild("m_Configurator/stick")->SetPosition({1500, 900, 0});
  hands.Tap(placeOf("bar/apply"));
  battle.scene.Run(1);
  const Vec2 stick = MiddleOf(*screen->Container().joystick->Object().FindChild("m_TargetGroup/stick"));
  hands.Land(1, stick);
  battle.scene.Frames(2);
  for (int i = 1; i < 20; ++i, battle.scene.Frames()) hands.Move(1, stick + Vec2(0, 10) * float(i));
  EXPECT_GT(input->GetMoveAccel().y, 0.5f) << "one walks where the stick is seen";
  hands.Lift(1);
  battle.scene.Frames(2);

  TheGame::ioc().getClass<IClientSettings>()->Controls().LayoutConfiguration.SetValue(
      R"({"m_Elements":[{"Id":"jump","Scale":1.5,"AnchoredPosition":{"x":-700,"y":300}}]})");
  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  hands.Tap(placeOf("bar/apply"));
  battle.scene.Run(1);
  EXPECT_EQ(jump.Size(), size * 1.5f) << "who moves others leaves it as large as it was";

  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  EXPECT_FALSE(editor->Object().FindInChildren<Slider>()) << "of which one?";
  hands.Tap(placeOf("m_Configurator/jump"));
  battle.scene.Run(0.3);
  Signs signs;
  signs.Look("the large one is chosen");
  signs.ExpectStored("tests/signs/layout.txt");
  editor->Object().FindInChildren<Slider>()->Set(1.25f);
  hands.Tap(placeOf("bar/apply"));
  battle.scene.Run(1);
  EXPECT_EQ(jump.Size(), size * 1.25f);

  for (const float end : {0.0f, 9.0f}) {
    editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
    battle.scene.Run(1);
    hands.Tap(placeOf("m_Configurator/jump"));
    battle.scene.Run(0.3);
    Slider& slider = *editor->Object().FindInChildren<Slider>();
    slider.Set(end);
    const float share = slider.Value();
    hands.Tap(placeOf("bar/apply"));
    battle.scene.Run(1);
    EXPECT_EQ(jump.Size(), size * share) << "as far as the slider goes";
  }
}

TEST_F(HudTest, WhoDiesWhileHeArrangesHisControlsGoesOn) {
  Gui().Show("PauseScreen");
  const Ref<GuiControllerBase> editor = Gui().Show("ButtonConfiguratorScreen");
  battle.scene.Run(1);
  SceneObject& moved = *editor->Object().FindChild("m_Configurator/jump");
  const Vec3 there = moved.Position() + Vec3(-300, 200, 0);
  moved.SetPosition(there);
  battle.me->LocalPlayerBecomesDead.Raise({.Killer = battle.opponent, .KillerName = "Eve", .Seconds = 3});
  battle.scene.Run(1);
  ASSERT_TRUE(editor);
  EXPECT_TRUE(IsSeen(*moved.Find<Graphic>()));
  EXPECT_EQ(moved.Position(), there);
  Input::Current().Tap(MiddleOf(*editor->Object().FindChild("bar/apply")));
  battle.scene.Run(1);
  EXPECT_FALSE(editor);
  EXPECT_TRUE(IsSeen(*Scenes::FindNamed("respawnButton")->FindInChildren<Graphic>())) << "the way back into the battle";
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  battle.scene.Run(1);
  EXPECT_FALSE(Gui().ModalWindowOpened());
  EXPECT_LT(RectOf(screen->Container().buttonJump->Object())->AnchoredPosition().x, -400);
}

TEST_F(HudTest, DamagedLayoutsFallBack) {
  const Ref<IClientSettings> settings = TheGame::ioc().getClass<IClientSettings>();
  const UiRect& jump = *RectOf(screen->Container().buttonJump->Object());
  const Vec2 home = jump.AnchoredPosition(), size = jump.Size();
  const auto place = [&](const std::string& layout) {
    settings->Controls().LayoutConfiguration.SetValue(layout);
    Broadcaster::Raise(ButtonsConfigurationChanged{});
    return jump.AnchoredPosition();
  };
  const auto jumpAt = [](const char* scale, const char* x) {
    return std::string(R"({"m_Elements":[{"Id":"jump","Scale":)") + scale + R"(,"AnchoredPosition":{"x":)" + x +
           R"(,"y":300}}]})";
  };
  EXPECT_EQ(place(jumpAt("1.5", "-700")), Vec2(-700, 300));
  EXPECT_EQ(jump.Size(), size * 1.5f);
  EXPECT_EQ(place(jumpAt("0", "-400")), Vec2(-700, 300)) << "nobody could touch it";
  EXPECT_EQ(place(jumpAt("1", "-90000")), Vec2(-700, 300)) << "nobody would find it";
  EXPECT_EQ(place("{"), home);
  EXPECT_EQ(jump.Size(), size);
}

}  // namespace
}  // namespace game
