#include <functional>

#include "game/data/players/InputSettingsContainer.h"
#include "game/hud/TestHud.h"

namespace game {
namespace {

TEST_F(HudTest, ThreeFingersWalkLookAndFireAtOnce) {
  const Vec2 size(Device::Current().screenWidth, Device::Current().screenHeight), look = size * Vec2(0.4f, 0.8f);
  Input& hands = Input::Current();
  hands.Land(1, size * Vec2(0.15f, 0.25f));
  hands.Land(2, look);
  hands.Land(3, Middle(screen->Container().buttonFire));
  EXPECT_EQ(Story(), "shot fire ");
  for (int i = 1; i < 20; ++i) {
    hands.Move(1, size * Vec2(0.15f, 0.25f) + Vec2(0, 10) * float(i));
    hands.Move(2, look + Vec2(8, 1) * float(i));
    battle.scene.Frames();
  }
  EXPECT_NEAR(input->GetMoveAccel().y, 1, 0.01f) << "as fast as by keys";
  EXPECT_GT(input->GetViewRotation().y, 0.1f);
  EXPECT_LT(input->GetViewRotation().x, 0) << "and up";
  EXPECT_TRUE(input->IsActiveCamFinger() && input->IsActiveMoveFinger() && input->IsDragingRight());
  EXPECT_FALSE(input->IsCameraFingerOverButton()) << "or no gun fires by itself";
  EXPECT_NEAR(input->GetViewWithoutChange().y, Normalized({8, -1, 0}).y, 1e-3);
  hands.Cancel(3);  // as when a phone call comes in
  EXPECT_EQ(Story(), "ceased ");
  Gui().Show("PauseScreen");
  hands.Move(2, look);
  battle.scene.Frames(2);
  EXPECT_EQ(input->GetViewRotation(), Vec3(0)) << "who opens a menu turns no more";
}

TEST_F(HudTest, AThumbOnTheRightFiresAndTurnsTheView) {
  const UIBattleControllsContainer& pads = screen->Container();
  const auto turnsFrom = [&](const Ref<UIButtonController>& pad) {
    const Vec2 button = Middle(pad);
    Input::Current().Land(1, button);
    battle.scene.Frames(2);
    for (int i = 1; i < 5; ++i) {
      Input::Current().Move(1, button + Vec2(9, 2) * float(i));
      battle.scene.Frames();
    }
    return input->GetViewRotation().y > 0;
  };
  EXPECT_TRUE(turnsFrom(pads.buttonFire2));
  EXPECT_TRUE(input->IsCameraFingerOverButton());
  EXPECT_EQ(Story(), "shot fire ");
  battle.me->PlayerWeaponController()->MeleeAvaliableStateChanged.Raise(true);
  for (const auto& pad : {pads.buttonMelle, pads.buttonZoom, pads.buttonJump, pads.buttonGrenade, pads.buttonReload,
                          pads.buttonToggleWeapon}) {
    Input::Current().Lift(1);
    battle.scene.Frames(2);
    EXPECT_EQ(turnsFrom(pad), pad != pads.buttonMelle) << pad->Object().name;
  }
}

TEST_F(HudTest, WhatIsHeldAsTheBattleBeginsCounts) {
  battle.mode.hasStarted = false;
  for (const MouseButton button : {MouseButton::Left, MouseButton::Right}) Input::Current().Press(button, true);
  Key('e', true);
  EXPECT_EQ(Story(), "");
  battle.mode.hasStarted = true;
  Broadcaster::Raise(BattleStarted{battle.mode.mode});
  EXPECT_EQ(Story(), "fire aim ability ");
}

TEST_F(HudTest, BothThumbsFireUntilTheLastOneLifts) {
  Input& hands = Input::Current();
  hands.Land(1, Middle(screen->Container().buttonFire));
  hands.Land(2, Middle(screen->Container().buttonFire2));
  Story();
  hands.Lift(2);
  EXPECT_EQ(Story(), "fire ");
  hands.Lift(1);
  EXPECT_EQ(Story(), "ceased ");
}

TEST_F(HudTest, AButtonIsHeldUntilItsLastFingerLifts) {
  Input& hands = Input::Current();
  const UIBattleControllsContainer& pads = screen->Container();
  for (const auto& [pad, end] : {std::pair(pads.buttonFire, "ceased "), {pads.buttonGrenade, "thrown "}}) {
    for (const int finger : {1, 2}) hands.Land(finger, Middle(pad)), battle.scene.Run(0.2);
    Story();
    hands.Lift(1);
    EXPECT_EQ(Story(), "") << pad->Object().name;
    if (pad == pads.buttonFire) {
      hands.Land(1, Middle(pad));
      EXPECT_EQ(Story(), "shot fire ") << "who drums with two fingers";
      hands.Lift(1);
    }
    hands.Lift(2);
    EXPECT_EQ(Story(), end) << pad->Object().name;
  }
}

TEST_F(HudTest, AQuickTapCountsAlsoIfTheThumbSlips) {
  const UIBattleControllsContainer& pads = screen->Container();
  const auto touch = [&](const Ref<UIButtonController>& pad, float slip, int frames) {
    Input::Current().Land(1, Middle(pad));
    battle.scene.Frames(2);
    Input::Current().Move(1, Middle(pad) + Vec2(slip, 0));
    battle.scene.Frames(frames);
    Input::Current().Lift(1);
    battle.scene.Frames(2);
  };
  for (const char* when : {"at first", "after a drag"}) {
    for (const auto& pad : {pads.buttonReload, pads.buttonToggleWeapon, pads.buttonGrenade})
      touch(pad, 14, 1);  // a millimetre: still a tap
    EXPECT_EQ(Story(), "reload weapon ability thrown ") << when;
    touch(pads.buttonReload, -200, 30);
    EXPECT_EQ(Story(), "") << "whoever drags looks around";
  }
}

TEST_F(HudTest, AFingerBesideTheButtonsLooksAroundElseTheOneThatFires) {
  const Vec2 button = Middle(screen->Container().buttonFire2), free = button + Vec2(-200, 500);
  const auto turnBy = [&](int finger, Vec2 from) {
    for (int i = 1; i < 5; ++i) {
      Input::Current().Move(finger, from + Vec2(9, 0) * float(i));
      battle.scene.Frames();
    }
    return input->GetViewRotation().y;
  };
  Input::Current().Land(1, button);
  battle.scene.Frames(2);
  Input::Current().Land(2, free);
  battle.scene.Frames(2);
  EXPECT_EQ(turnBy(1, button), 0);
  EXPECT_GT(turnBy(2, free), 0);
  Input::Current().Lift(2);
  battle.scene.Frames(2);
  Input::Current().Move(1, button + Vec2(90, 0));
  battle.scene.Frames();
  EXPECT_EQ(input->GetViewRotation().y, 0) << "not by the jump with which it starts";
  EXPECT_GT(turnBy(1, button), 0);
  EXPECT_EQ(Story(), "shot fire ");
}

TEST_F(HudTest, AThumbBesideTheNotchWalksWhateverOtherFingersDo) {
  Device& phone = Device::Current();
  phone.safeArea = {{130, 0}, {phone.screenWidth - 260, phone.screenHeight}};
  battle.scene.Frames(2);
  Input& hands = Input::Current();
  hands.Land(1, {20, 200});
  battle.scene.Frames(2);
  for (int i = 1; i < 20; ++i) {
    hands.Move(1, {20, 200 + 10 * i});
    battle.scene.Frames();
  }
  hands.Land(2, {300, 300});
  battle.scene.Frames(2);
  hands.Move(2, {400, 300});
  battle.scene.Frames(2);
  hands.Lift(2);
  battle.scene.Frames(2);
  EXPECT_GT(input->GetMoveAccel().y, 0.5f);
}

TEST_F(HudTest, TwoQuickTapsBesideAThumbSlide) {
  Input& hands = Input::Current();
  const Vec2 size(Device::Current().screenWidth, Device::Current().screenHeight), free = size * Vec2(0.4f, 0.8f);
  hands.Land(1, size * Vec2(0.15f, 0.25f));
  const auto tap = [&](int times) {
    for (; times > 0; --times) {
      hands.Land(2, free);
      battle.scene.Frames();
      hands.Lift(2);
      battle.scene.Frames();
    }
    battle.scene.Run(0.5);
    return Story();
  };
  EXPECT_EQ(tap(1), "");
  for (int again = 0; again < 2; ++again) EXPECT_EQ(tap(2), "tackle ");
}

TEST_F(HudTest, AThumbThatRestsThroughADeathOrAMenuLooksAroundAgain) {
  Vec2 at = Middle(screen->Container().buttonFire2) + Vec2(-200, 500);
  const auto turns = [&] {
    for (int i = 0; i < 5; ++i, battle.scene.Frames()) Input::Current().Move(1, at += Vec2(9, 0));
    return input->GetViewRotation().y > 0;
  };
  Input::Current().Land(1, at);
  EXPECT_TRUE(turns());
  input->ChangeStateControls(false);
  EXPECT_FALSE(turns()) << "who is dead";
  input->ChangeStateControls(true);
  EXPECT_TRUE(turns());
  const Ref<GuiControllerBase> menu = Gui().Show("PauseScreen");
  EXPECT_FALSE(turns()) << "behind a menu";
  menu->Close();
  battle.scene.Run(1);
  EXPECT_TRUE(turns());
  Input::Current().Lift(1);
  battle.scene.Frames(2);
  input->ChangeStateControls(false);
  Input::Current().Land(1, at);
  battle.scene.Frames(2);
  input->ChangeStateControls(true);
  EXPECT_TRUE(turns()) << "also one that the dead put there";
}

TEST_F(HudTest, ThumbsThatLandBeforeOneIsBackWalkAndLookAround) {
  const Vec2 size(Device::Current().screenWidth, Device::Current().screenHeight);
  const Vec2 stick = size * Vec2(0.15f, 0.25f), free = size * Vec2(0.4f, 0.8f);
  Input& hands = Input::Current();
  const auto landBehindAMenu = [&](const std::function<void()>& land) {
    const Ref<GuiControllerBase> menu = Gui().Show("PauseScreen");
    battle.scene.Frames(2);
    land();
    battle.scene.Frames(2);
    menu->Close();
    battle.scene.Run(1);
  };
  for (const bool isLoading : {false, true}) {
    if (isLoading) {
      Scenes::FindNamed("Controls")->Destroy();
      hands.touchesMoveMouse = true;  // the default, until the controls of the lobby or a battle change it
    }
    landBehindAMenu([&] {
      hands.Land(1, stick);
      hands.Land(2, free);
      battle.scene.Frames(2);
      if (isLoading) AddControls();
    });
    for (int i = 1; i < 20; ++i, battle.scene.Frames()) {
      hands.Move(1, stick + Vec2(0, 10) * float(i));
      hands.Move(2, free + Vec2(9, 0) * float(i));
    }
    EXPECT_GT(input->GetMoveAccel().y, 0.5f) << "while it is loaded: " << isLoading;
    EXPECT_GT(input->GetViewRotation().y, 0) << "while it is loaded: " << isLoading;
    EXPECT_FALSE(hands.Held(MouseButton::Left)) << "while it is loaded: " << isLoading;
    for (const int finger : {1, 2}) hands.Lift(finger);
    battle.scene.Frames(2);
  }
  for (const Vec2 place : {stick, free}) {
    hands.MoveMouse(place);
    landBehindAMenu([&] { hands.Press(MouseButton::Left, true); });
    EXPECT_FALSE(input->IsActiveMoveFinger() || input->IsActiveCamFinger()) << "a mouse is no thumb";
    hands.Press(MouseButton::Left, false);
  }
}

TEST_F(HudTest, AThumbThatLandsWhileTheHandsAreBusyWalks) {
  const Vec2 start(300, 250);
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"with a grenade", [&] { battle.me->PlayerAbilityController()->ActiveAbility()->AbilityStarted.Raise(); }},
      {"with another gun", [&] { battle.me->PlayerWeaponController()->TrySelectMainWeapon(1); }}};
  for (const auto& [busy, begin] : cases) {
    begin();
    battle.scene.Frames(9);
    Input::Current().Land(1, start);
    battle.scene.Frames(2);
    for (int i = 1; i < 20; ++i, battle.scene.Frames()) Input::Current().Move(1, start + Vec2(0, 10) * float(i));
    EXPECT_GT(input->GetMoveAccel().y, 0.5f) << busy;
    Input::Current().Lift(1);
    battle.scene.Run(1);
  }
}

TEST_F(HudTest, AThumbThatLandsOnAButtonWhileTheHandsAreBusyNeedntLift) {
  const UIBattleControllsContainer& pads = screen->Container();
  int slot = 0;
  const auto landDuringAChange = [&](const Ref<UIButtonController>& pad) {
    battle.me->PlayerWeaponController()->TrySelectMainWeapon(slot = 1 - slot);
    battle.scene.Frames(9);
    Input::Current().Land(1, Middle(pad));
    EXPECT_EQ(Story(), "") << pad->Object().name;
  };
  const auto lift = [&] {
    Input::Current().Lift(1);
    battle.scene.Run(1);
    return Story();
  };
  for (const auto& [pad, does, ends] : {std::tuple(pads.buttonFire, "shot fire ", "ceased "),
                                        {pads.buttonFire2, "shot fire ", "ceased "},
                                        {pads.buttonZoom, "aim ", ""},
                                        {pads.buttonGrenade, "ability ", "thrown "}}) {
    landDuringAChange(pad);
    battle.scene.Run(1);
    EXPECT_EQ(Story(), does) << pad->Object().name;
    EXPECT_EQ(lift(), ends) << pad->Object().name;
  }
  landDuringAChange(pads.buttonFire2);
  Input::Current().Move(1, Middle(pads.buttonFire2) + Vec2(-300, 300));
  battle.scene.Run(1);
  Input::Current().Move(1, Middle(pads.buttonFire2));
  battle.scene.Frames(5);
  EXPECT_EQ(lift(), "") << "whoever slides away looks around";
}

TEST_F(HudTest, AMenuTakesTheFingerOffTheTrigger) {
  const UIBattleControllsContainer& pads = screen->Container();
  const std::function<void()> ways[] = {[&] { Input::Current().Land(1, Middle(pads.buttonFire)); },
                                        [&] { Input::Current().Land(2, Middle(pads.buttonFire2)); },
                                        [] { Input::Current().Press(MouseButton::Left, true); }};
  for (const auto& fire : ways) {
    fire();
    EXPECT_EQ(Story(), "shot fire ");
    const Ref<GuiControllerBase> menu = Gui().Show("PauseScreen");
    EXPECT_EQ(Story(), "ceased ");
    menu->Close();
    battle.scene.Run(1);
  }
}

TEST_F(HudTest, ADesktopPlaysWithKeysAndTheMouse) {
  Input& hands = Input::Current();
  EXPECT_TRUE(hands.cursorLocked);
  for (const auto& [key, degrees] : {std::pair('w', 0), {'a', 90}, {'d', 90}, {'s', 180}}) {
    Key(key, true);
    battle.scene.Frames();
    EXPECT_NEAR(input->GetAngleMove(), degrees, 0.1f) << key << ": aside and back one is slower";
    Key(key, false);
  }
  hands.Press(MouseButton::Left, true);
  EXPECT_EQ(Story(), "shot fire ");
  for (const bool down : {false, true}) hands.Press(MouseButton::Left, down);
  EXPECT_EQ(Story(), "ceased shot fire ") << "also by a click that begins in the frame in which the last one ends";
  hands.Press(MouseButton::Left, false);
  EXPECT_EQ(Story(), "ceased ");
  for (const char key : {'r', 'q', 'e', 'c'}) Key(key, true);
  EXPECT_EQ(Story(), "tackle reload weapon ability ");
  hands.MoveMouse(hands.MousePosition() + Vec2(20, 0));
  battle.scene.Frames();
  const float sensitivity =
      Resources::Load<InputSettingsContainer>("Data/InputSettingsContainer")->desktopSettings.cameraSensX;
  EXPECT_FLOAT_EQ(input->GetViewRotation().y, 20 * sensitivity / 720) << "however large the window is";
  EXPECT_FALSE(input->IsActiveCamFinger()) << "nobody helps a mouse to aim";
  const float aside = input->GetViewRotation().y;
  EXPECT_NEAR(aside, 1.25f, 0.25f) << "degrees, neither sluggish nor wild";
  hands.MoveMouse(hands.MousePosition() + Vec2(0, 20));
  battle.scene.Frames();
  EXPECT_NEAR(-input->GetViewRotation().x, aside, aside / 2) << "about as far up";

  for (const bool down : {true, false}) Key(' ', down);
  battle.scene.Frames();
  EXPECT_TRUE(input->GetJumping()) << "also by a key that a slow frame sees only once it's up";
  battle.scene.Frames();
  EXPECT_FALSE(input->GetJumping());

  hands.MoveMouse(MiddleOf(*screen->Object().FindChild("_screenCanvas/edges/pause")));
  for (const bool down : {true, false}) hands.Press(MouseButton::Left, down);
  EXPECT_EQ(Story(), "shot fire ceased ");
  EXPECT_TRUE(hands.cursorLocked) << "who turned that far and fires presses nothing on the screen";

  input->ChangeStateControls(false);
  EXPECT_EQ(Story(), "ceased ") << "who is dead throws nothing";
  EXPECT_FALSE(hands.cursorLocked);
  EXPECT_TRUE(hands.cursorFenced) << "who still fires clicks on no other window";
  input->ChangeStateControls(true);
  battle.scene.Frames();
  EXPECT_FALSE(hands.cursorFenced);
  EXPECT_TRUE(hands.cursorLocked);
  const Ref<GuiControllerBase> menu = Gui().Show("PauseScreen");
  battle.scene.Frames();
  input->ChangeStateControls(false);
  battle.scene.Frames();
  EXPECT_FALSE(hands.cursorFenced) << "who falls behind a menu may be moving the window, or be in another one";
  menu->Close();
  battle.scene.Run(1);
  input->ChangeStateControls(true);
  battle.scene.Frames();
  EXPECT_TRUE(hands.cursorLocked);
  Scenes::FindNamed("Controls")->SetActive(false);
  EXPECT_FALSE(hands.cursorLocked) << "also once a battle breaks off";
}

TEST_F(HudTest, KeysTakeTheButtonsPlacesUntilAFingerComes) {
  input->eAimEnd += Delegate<>([this] { story += "enough "; });
  const SceneObject& fire = screen->Container().buttonFire->Object();
  const SceneObject& reload = screen->Container().buttonReload->Object();
  Input::Current().Press(MouseButton::Right, true);
  EXPECT_EQ(Story(), "aim ");
  Input::Current().Press(MouseButton::Right, false);
  EXPECT_EQ(Story(), "enough ");
  Input::Current().Scroll({0, 1});
  battle.scene.Run(0.5);
  EXPECT_EQ(Story(), "weapon ") << "once for each notch";
  EXPECT_EQ(fire.LocalScale().x, 0);
  EXPECT_TRUE(reload.FindChild("key")->IsActive());

  Input::Current().Land(1, Vec2(300, 300));
  EXPECT_EQ(Story(), "");
  EXPECT_EQ(fire.LocalScale().x, 1);
  EXPECT_FALSE(reload.FindChild("key")->IsActive());
  Input::Current().Lift(1);
  Key('w', true);
  battle.scene.Run(0.5);
  EXPECT_TRUE(reload.FindChild("key")->IsActive()) << "and back again";
}

TEST_F(HudTest, WhoLetsGoBehindAMenuDoesntGoOnAiming) {
  input->eAimEnd += Delegate<>([this] { story += "enough "; });
  for (const MouseButton button : {MouseButton::Right, MouseButton::Left}) Input::Current().Press(button, true);
  EXPECT_EQ(Story(), "shot fire aim ");
  EXPECT_TRUE(input->IsAimHeld());
  const Ref<GuiControllerBase> menu = Gui().Show("PauseScreen");
  battle.scene.Run(1);
  EXPECT_EQ(Story(), "ceased ");
  EXPECT_FALSE(input->IsAimHeld());
  for (const MouseButton button : {MouseButton::Right, MouseButton::Left}) Input::Current().Press(button, false);
  EXPECT_EQ(Story(), "");
  Input::Current().MoveMouse(Input::Current().MousePosition() + Vec2(300, 0));
  menu->Close();
  float turned = 0;
  for (int frame = 0; frame < 60; ++frame, battle.scene.Frames()) turned += input->GetViewRotation().y;
  EXPECT_EQ(turned, 0) << "nor does the view jump";
  EXPECT_EQ(Story(), "enough ");
}

TEST_F(HudTest, WhoLeavesTheWindowHasLetGo) {
  Input::Current().Press(MouseButton::Left, true);
  EXPECT_EQ(Story(), "shot fire ");
  Engine::Current().Pause(true);
  EXPECT_EQ(Story(), "ceased ");
}

}  // namespace
}  // namespace game
