#include <gmock/gmock.h>

#include <functional>
#include <optional>
#include <set>

#include "engine/assets/Json.h"
#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/core/PlainText.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/abilities/radar/RadarInstance.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/Objectives.h"
#include "game/battle/modes/ModeController.h"
#include "game/battle/pickups/StuffController.h"
#include "game/battle/score/IKillsController.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/data/players/InputSettingsContainer.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/gui/widgets/Annotations.h"
#include "game/hud/BattleScreen.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/death/PanelDeathScreen.h"
#include "game/hud/layout/ElementDataCollection.h"
#include "game/hud/others/BarDamageController.h"
#include "game/hud/others/EnemyInfoController.h"
#include "game/hud/score/TableScoreController.h"
#include "game/hud/weapons/AmmoInfo.h"
#include "game/hud/weapons/ReloadingBarController.h"
#include "game/hud/weapons/WeaponSlotCollection.h"
#include "game/input/IInputController.h"
#include "game/input/UIButtonController.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/ServerEvents.h"
#include "game/player/PlayerTags.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IWeaponFactory.h"
#include "tests/Signs.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// The battle's screen over a running battle, with somebody who plays with it.
struct HudTest : testing::Test {
  explicit HudTest(bool hasTouchScreen = true, std::optional<GameModeType> withObjectives = {},
                   Team mine = Team::blue) {
    Device::Current().hasTouchScreen = hasTouchScreen;
    battle.me->model->Team = mine;
    ControllersManager::Instance().RemoveController(battle.input);
    if (withObjectives) {
      battle.ChangeMode(*withObjectives);
      battle.scene.Add<ObjectPool>("Pool");
      SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"));
      Scenes::Loaded().Raise(Scenes::Active(), LoadMode::Additive);  // so that others can call what is in it
      battle.scene.Frames(2);
    }
    SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
    SceneObject::Copy(*Resources::Load<SceneObject>("Gui/Pointer"));
    SceneObject& battleObject = SceneObject::Create("Controls");
    battleObject.Add("UIControlsController");
    EXPECT_TRUE(SetField(*battleObject.Add("InputController"), "inputSettings", R"("Data/InputSettingsContainer")"));
    input = battleObject.Find<IInputController>().Get();
    Broadcaster::Raise(PlayerCreated{*battle.me});
    screen = Gui().TryGet<BattleScreen>();
    screen->ScreenCanvas()->Enable(true);
    Listen();
    battle.scene.Frames(30);
    battle.scene.Errors();
  }
  void Listen() {
    input->eFireChangeState += Delegate<bool, bool>([this](bool click, bool held) {
      story += click ? "shot " : held ? "fire " : "ceased ";
    });
    input->eAbility += Delegate<bool>([this](bool held) { story += held ? "ability " : "thrown "; });
    const auto tell = [this](const char* what) { return Delegate<>([this, what] { story += what; }); };
    input->eReloading += tell("reload ");
    input->eAim += tell("aim ");
    input->eMeleeAttack += tell("knife ");
    input->Tackle += tell("tackle ");
    input->ToggleWeapon += tell("weapon ");
  }
  std::string Story() {
    battle.scene.Frames(2);
    return std::exchange(story, {});
  }
  static Vec2 Middle(const Ref<UIButtonController>& button) { return Middle(button->Object()); }
  static Vec2 Middle(const SceneObject& object) {
    const auto corners = RectOf(object)->WorldCorners();
    return Vec2(corners[0] + corners[2]) * 0.5f;
  }
  // All texts of that name that one sees, in their order.
  static std::string ReadAll(const SceneObject& in, std::string_view name) {
    std::string texts;
    for (const Ref<Text>& text : in.FindAllInChildren<Text>())
      if (text->Object().name == name && text->Object().FindInParents<CanvasGroup>()->Alpha() > 0)
        texts += text->text + " ";
    return texts;
  }
  static bool IsRed(const Color& color) { return color.r > color.b; }  // as all is that belongs to opponents
  // Nothing that it stands in is off or faded.
  static bool IsSeen(const Component& part) {
    if (!part.IsActiveAndEnabled()) return false;
    for (Ref<SceneObject> at = part.Object(); at; at = at->Parent()) {
      const Ref<CanvasGroup> group = at->Find<CanvasGroup>();
      const Ref<Canvas> canvas = at->Find<Canvas>();
      if ((group && group->Alpha() == 0) || (canvas && !canvas->IsEnabled()) || at->LocalScale().x == 0) return false;
    }
    return true;
  }
  bool IsSeen(const std::string& path) const {
    return IsSeen(*screen->Object().FindChild("_screenCanvas/" + path)->FindInChildren<Graphic>(Which::All));
  }
  // Signs and buttons alike: their groups let touches through while they would do nothing.
  static bool CanBePressed(const Component& part) {
    for (Ref<SceneObject> at = part.Object(); at; at = at->Parent()) {
      const Ref<CanvasGroup> group = at->Find<CanvasGroup>();
      if (group && !group->blocksTouches) return false;
    }
    return true;
  }
  static bool IsFaint(const Component& part) {
    float alpha = 1;
    for (Ref<SceneObject> at = part.Object(); at; at = at->Parent())
      if (const Ref<CanvasGroup> group = at->Find<CanvasGroup>()) alpha *= group->Alpha();
    return alpha < 0.5f;
  }
  // What one sees besides the world: signs, hands and gun, how far one sees, and how quickly one turns.
  std::set<std::string> Look() {
    std::set<std::string> seen;
    for (const Ref<Graphic>& sign : screen->Object().FindAllInChildren<Graphic>())
      if (IsSeen(*sign) && sign->color.a > 0)
        seen.insert(sign->Object().Parent()->name + "/" + sign->Object().name + (CanBePressed(*sign) ? "" : ", dead") +
                    (IsFaint(*sign) ? ", faint" : ""));
    const CameraInfoModel& rig = *battle.me->CameraInfo();
    for (const Ref<Renderer>& part : rig.Object().FindAllInChildren<Renderer>())
      if (part->IsActiveAndEnabled()) seen.insert(part->Object().Parent()->name + "/" + part->Object().name);
    seen.insert("sees " + std::to_string(std::lround(rig.mainCamera->fieldOfView)) + " degrees");
    const float before = ToEuler(rig.cameraHolder->Rotation()).y;
    battle.input.look = {0, 1, 0};
    battle.scene.Frames(9);
    battle.input.look = Vec3(0);
    battle.scene.Frames(60);
    const float turned = DeltaAngle(before, ToEuler(rig.cameraHolder->Rotation()).y);
    seen.insert("turns " + std::to_string(std::lround(turned * 10)));
    rig.cameraHolder->SetRotation(FromEuler({0, before, 0}));
    return seen;
  }
  // And comes back.
  void Die() {
    TestPlayer& me = *battle.me;
    me.isDead = true;
    me.PlayerWasKilled.Raise({.Killer = battle.opponent, .Victim = me});
    me.LocalPlayerStartDying.Raise({.Killer = battle.opponent});
    battle.scene.Run(1);
    me.LocalPlayerBecomesDead.Raise({.Killer = battle.opponent, .KillerName = "Eve", .Seconds = 3});
    battle.scene.Run(1);
    me.PlayerWeaponController()->TrySelectMainWeapon(0);
    me.isDead = false;
    me.LocalPlayerRespawned.Raise(me);
  }
  void Charge(float points) {
    dynamic_cast<ActiveAbilityController&>(*battle.me->PlayerAbilityController()->ActiveAbility())
        .SetCurrentPoints(points);
  }
  // What stands over somebody's head.
  static SceneObject& Over(std::string_view name) {
    const auto all = Scenes::FindAll<EnemyInfoController>();
    const auto isTheirs = [name](const auto& info) {
      return info->Object().FindChild("info/labelName")->template Find<Text>()->text == name;
    };
    return (*std::ranges::find_if(all, isTheirs))->Object();
  }
  std::string Read(const std::string& path) const {
    const Ref<SceneObject> edges = screen->Object().FindChild("_screenCanvas/edges");
    return edges->FindChild(path)->Find<Text>()->text;
  }
  // How full a bar is.
  static float FillOf(const SceneObject& in, std::string_view bar) {
    return in.FindChild(bar)->Find<Image>()->FillAmount();
  }
  // Each number and bar that tells of rounds tells those of its gun.
  void ExpectRounds() {
    battle.scene.Frames(2);
    IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
    for (const Ref<Graphic>& sign : screen->Object().FindAllInChildren<Graphic>()) {
      const std::string& name = sign->Object().name;
      const auto slot = sign->Object().FindInParents<WeaponBaseUIView>();
      const IWeaponController& gun = slot ? *weapons.MainWeapons()[slot->Index()] : *weapons.CurrentWeapon();
      const int clip = gun.CurrentClipAmmo(), rest = gun.CurrentAmmo();
      const auto text = sign->Object().Find<Text>();
      if (name == "_currentAmmo" || name == "labelBulletCurrent") EXPECT_EQ(text->text, std::to_string(clip));
      if (name == "_restAmmo" || name == "labelBulletsTotal")
        EXPECT_EQ(text->text, rest < 0 ? "" : std::to_string(rest)) << sign->Object().Path();
      if (name == "_ammoBar")
        EXPECT_FLOAT_EQ(sign->Object().Find<Image>()->FillAmount(),
                        float(clip) / gun.EquippedWeaponData().ServerContainer.Clip());
    }
  }
  void Key(char key, bool down) { Input::Current().Press(KeyCode{key}, down); }

  TestBattle battle{
      MovingPlayer() +
      R"(, "PlayerAbilityController": {}, "RadarInstance": {}, "PlayerWeaponController": {}, "PointsController": {}, "KillsController": {}, "TargetFinderController": {}, "PlayerCameraController": {}, "CameraFOVController": {}, "SupportAimController": {"settings": "Data/SupportAimSettingsContainer"}, "AutoAimIndicatorController": {})"};
  IInputController* input = nullptr;
  Ref<BattleScreen> screen;
  std::string story;
};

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
  hands.Cancel(3);  // a call comes in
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
      touch(pad, 14, 1);  // a millimetre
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

struct HudOfDesktop : HudTest {
  HudOfDesktop() : HudTest(/*hasTouchScreen=*/false) {}
};

TEST_F(HudOfDesktop, ShowsKeysBeforeOneIsPressed) {
  EXPECT_TRUE(screen->Container().buttonReload->Object().FindChild("key")->IsActive());
}

TEST_F(HudOfDesktop, ItsSignsNameTheKeysThatWork) {
  const UIBattleControllsContainer& signs = screen->Container();
  const auto press = [&](const Ref<UIButtonController>& sign) {
    const std::string key = sign->Object().FindChild("key")->Find<Text>()->text;
    Key(key == "Space" ? ' ' : ToLower(key)[0], true);
  };
  battle.me->PlayerWeaponController()->MeleeAvaliableStateChanged.Raise(true);
  for (const auto& [sign, does] : {std::pair(signs.buttonReload, "reload "),
                                   {signs.buttonToggleWeapon, "weapon "},
                                   {signs.buttonGrenade, "ability "},
                                   {signs.buttonMelle, "knife "},
                                   {signs.tackle, "tackle "}}) {
    press(sign);
    EXPECT_EQ(Story(), does);
  }
  press(signs.buttonJump);
  battle.scene.Frames();
  EXPECT_TRUE(input->GetJumping());
}

TEST_F(HudOfDesktop, LooksAsBeforeOnceWhateverHappensIsOver) {
  TestInput& hands = battle.input;  // whom the guns have listened to since before there was a screen
  IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
  const auto change = [&] { hands.ToggleWeapon.Raise(), battle.scene.Run(2); };
  const float sees = battle.me->CameraInfo()->mainCamera->fieldOfView;
  const auto aim = [&] {
    hands.eAim.Raise();
    battle.scene.Run(1.5);
    EXPECT_LT(battle.me->CameraInfo()->mainCamera->fieldOfView, sees) << "it comes nearer";
    EXPECT_FALSE(IsSeen("aimObjectsToggleController/aimBlackBackground")) << "and isn't dark";
  };
  const auto stopAiming = [&] {
    hands.eAimEnd.Raise();
    battle.scene.Run(1);
    EXPECT_EQ(battle.me->CameraInfo()->mainCamera->fieldOfView, sees);
  };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"another gun", [&] { change(), change(); }},
      {"a sight", [&] { aim(), stopAiming(); }},
      {"a scope", [&] { change(), aim(), stopAiming(), change(); }},
      {"a scope that one puts away", [&] { change(), aim(), change(); }},
      {"a countdown",
       [&] {
         for (const int seconds : {3, 0}) battle.mode.SecondsToStartChanged.Raise(seconds), battle.scene.Run(1);
       }},
      {"a death", [&] { Die(); }},
      {"a death behind a sight", [&] { aim(), Die(); }},
      {"a death behind a scope", [&] { change(), aim(), Die(); }},
      {"a stun", [&] { battle.me->IsStunnedChanged.Raise(true), battle.me->IsStunnedChanged.Raise(false); }},
      {"a throw",
       [&] {
         for (const bool holds : {true, false}) hands.eAbility.Raise(holds), battle.scene.Run(1);
         Charge(1e9f);
       }},
      {"a slide",
       [&] {
         hands.move = {0, 1};
         battle.scene.Run(1.5);
         hands.Tackle.Raise();
         battle.scene.Run(0.5);
         hands.move = {0, 0};
       }},
      {"a reload that is broken off",
       [&] {
         weapons.CurrentWeapon()->TryChangeAmmo(-5), weapons.CurrentWeapon()->Reload();
         battle.scene.Run(0.3);
         Die();
       }},
  };
  battle.opponent->Object().SetPosition({0, 0.9f, -10});  // no enemy is before one's eyes
  const auto meetBob = [&] { battle.mate->Object().SetPosition(battle.me->Object().Position() + Vec3(0, -1.8f, 8)); };
  meetBob();
  battle.scene.Run(12);  // until one has been told how to walk
  const std::set<std::string> usual = Look();
  for (const char* sign : {"lines/centerPoint", "info/labelName"}) EXPECT_TRUE(usual.contains(sign)) << sign;
  for (const auto& [what, happens] : cases) {
    happens();
    meetBob();
    battle.scene.Run(4);
    std::vector<std::string> changed;
    std::ranges::set_symmetric_difference(usual, Look(), std::back_inserter(changed));
    EXPECT_THAT(changed, testing::IsEmpty()) << "after " << what;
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
  EXPECT_NEAR(aside, 2.5f, 0.5f) << "degrees, neither sluggish nor wild";
  hands.MoveMouse(hands.MousePosition() + Vec2(0, 20));
  battle.scene.Frames();
  EXPECT_NEAR(-input->GetViewRotation().x, aside, aside / 2) << "about as far up";

  for (const bool down : {true, false}) Key(' ', down);
  battle.scene.Frames();
  EXPECT_TRUE(input->GetJumping()) << "also by a key that a slow frame sees only once it's up";
  battle.scene.Frames();
  EXPECT_FALSE(input->GetJumping());

  hands.MoveMouse(Middle(*screen->Object().FindChild("_screenCanvas/edges/pause")));
  for (const bool down : {true, false}) hands.Press(MouseButton::Left, down);
  EXPECT_EQ(Story(), "shot fire ceased ");
  EXPECT_TRUE(hands.cursorLocked) << "who turned that far and fires presses nothing on the screen";

  input->ChangeStateControls(false);
  EXPECT_EQ(Story(), "ceased ") << "who is dead throws nothing";
  EXPECT_FALSE(hands.cursorLocked);
  input->ChangeStateControls(true);
  battle.scene.Frames();
  EXPECT_TRUE(hands.cursorLocked);
  Scenes::FindNamed("Controls")->SetActive(false);
  EXPECT_FALSE(hands.cursorLocked) << "also once a battle breaks off";
}

TEST_F(HudTest, FollowsTheGameInTheSameFrame) {
  IWeaponController& gun = *battle.me->PlayerWeaponController()->CurrentWeapon();
  EXPECT_EQ(Read("self/rounds/_currentAmmo"), std::to_string(gun.CurrentClipAmmo()));
  EXPECT_EQ(Read("weapons/slots/row/first/labelBulletCurrent"), std::to_string(gun.CurrentClipAmmo()));
  gun.TryChangeAmmo(-5);
  gun.Reload();
  ASSERT_TRUE(battle.scene.RunUntil([&] { return !gun.IsReloading(); }, 5));
  gun.TryChangeAmmo(-1);
  EXPECT_EQ(Read("self/rounds/_currentAmmo"), std::to_string(gun.CurrentClipAmmo())) << "also after a reload";
  battle.me->health.Take(630, DamageType::DefaultWeapon);
  battle.me->PlayerHealthUpdated.Raise(true);
  EXPECT_EQ(Read("self/health/m_CurrentValueText"), std::to_string(battle.me->health.hp));
  EXPECT_EQ(Read("self/armour/m_CurrentValueText"), "0");
  battle.mode.timeToEnd = 65;
  battle.scene.Frames();
  EXPECT_EQ(Read("top/clock/_timerText"), "1:05");
}

TEST_F(HudTest, SaysWhatIsTheCase) {
  const auto said = [&] {
    battle.scene.Frames(2);
    std::string said;
    for (const std::string words : {"title", "firstSteps", "begin", "nobody", "lastSeconds"})
      if (IsSeen("edges/" + words)) said += words + " ";
    return said;
  };
  EXPECT_EQ(said(), "title firstSteps ");
  Broadcaster::Raise(Shooted{*battle.me->PlayerWeaponController()->CurrentWeapon()});
  battle.scene.Run(0.5);
  EXPECT_EQ(said(), "title ") << "who fires knows how";
  battle.scene.Run(12);
  EXPECT_EQ(said(), "");
  for (const int seconds : {2, 0}) {
    battle.mode.SecondsToStartChanged.Raise(seconds);
    EXPECT_EQ(said(), seconds ? "begin " : "");
  }
  EXPECT_EQ(Read("begin/seconds"), "2");
  for (const auto& [seconds, words] : {std::pair(6, ""), {5, "lastSeconds "}, {4, "lastSeconds "}, {0, ""}}) {
    battle.mode.timeToEnd = static_cast<float>(seconds);
    EXPECT_EQ(said(), words) << seconds;
  }
  EXPECT_EQ(Read("lastSeconds"), "4");
  battle.mode.hasEnded = true;
  battle.mode.timeToEnd = 4;
  EXPECT_EQ(said(), "") << "somebody has won before";
  battle.hub.RemovePlayer(*battle.opponent->model);
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_EQ(said(), "nobody ");

  battle.mode.timeToEnd = 300;
  const Ref<SceneObject> firstSteps = screen->Object().FindChild("_screenCanvas/edges/firstSteps");
  for (const char* battles : {"0", "1"}) {
    ASSERT_TRUE(Profile().Restore(
        R"({"id": "1", "m": {}, "w0": {}, "w1": {}, "pp": [], "di": {}, "r": {}, "wl": [], "pbi": { "sk": {}, "bc": )" +
        std::string(battles) + "} }"));
    firstSteps->Find<IBattleWidget>()->Init(*battle.me);
    EXPECT_EQ(firstSteps->IsSetActive(), battles == std::string("0")) << "in one's first battle";
  }
}

TEST_F(HudTest, TellsWhoIsAimedAtAlsoStraightAfterSomebodyElse) {
  const auto name = Over("Eve").Find<CanvasGroup>();
  EXPECT_EQ(name->Alpha(), 0);
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  battle.scene.Frames();
  EXPECT_EQ(name->Alpha(), 1);
  battle.me->CharacterInfo()->EnableColliders(false);  // nobody is in his own way
  const auto crosshair = Scenes::FindNamed("centerPoint")->Find<Image>();
  battle.scene.Run(0.5);
  EXPECT_LT(crosshair->color.b, 0.5f) << "red";
  battle.opponent->isInvisible = true;
  battle.scene.Run(0.5);
  EXPECT_EQ(name->Alpha(), 0);
  EXPECT_GT(crosshair->color.b, 0.9f);
}

TEST_F(HudTest, NamesTheLivingAlsoWhoComeLater) {
  battle.mate->Object().SetPosition({2, 0.9f, 8});
  battle.room.other.Spawn({200009}, false, "Other");
  battle.scene.Run(1);
  EXPECT_EQ(Scenes::FindAll<EnemyInfoController>().size(), 3u);
  EXPECT_GT(Over("Bob").Find<CanvasGroup>()->Alpha(), 0);
  const auto portrait = Over("Bob").FindChild("friendPlayerInfoWrapper")->Find<CanvasGroup>();
  for (const bool isVisible : {true, false}) {
    battle.mate->isVisible = isVisible;
    battle.scene.Frames(9);  // whether one sees him is asked every eighth
    EXPECT_EQ(portrait->Alpha(), isVisible ? 0 : 1) << "behind a wall one sees his portrait";
  }
  EXPECT_FALSE(IsRed(portrait->Object().FindInChildren<Image>()->color)) << "he is well";
  EXPECT_EQ(battle.Faces(portrait->Object()), "Bob ");
  battle.mate->health.hp = 100;
  battle.mate->PlayerHealthUpdated.Raise(true);
  EXPECT_TRUE(IsRed(portrait->Object().FindInChildren<Image>()->color)) << "and now he isn't";
  const SceneObject& skull = *portrait->Object().FindChild("friendHPBar/deathAnimator/skull");
  for (const int health : {0, 1000}) {
    battle.mate->health.hp = health;
    battle.mate->PlayerHealthUpdated.Raise(false);
    battle.scene.Run(1);
    EXPECT_EQ(skull.Find<CanvasGroup>()->Alpha() > 0, health == 0) << health;
  }
  battle.mate->isDead = true;
  battle.scene.Run(2);
  EXPECT_EQ(Over("Bob").Find<CanvasGroup>()->Alpha(), 0);
}

TEST_F(HudTest, ANameMakesRoomForWordsThatOneSees) {
  battle.mate->Object().SetPosition({0, -0.9f, 8});
  const auto isRead = [&] {
    battle.scene.Frames(5);
    return Over("Bob").Find<EnemyInfoController>()->Name()->IsEnabled();
  };
  EXPECT_TRUE(isRead());
  battle.opponent->Object().SetPosition({0, -0.9f, 8.2f});
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  EXPECT_TRUE(isRead()) << "before the name of somebody behind him";
  battle.mode.SecondsToStartChanged.Raise(3);
  EXPECT_FALSE(isRead());
}

TEST_F(HudTest, ANameFollowsNobodyBehindAWall) {
  const auto name = Over("Eve").Find<CanvasGroup>();
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  battle.scene.Frames();
  EXPECT_EQ(name->Alpha(), 1);
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("Level");
  wall.SetPosition({0, 0, 5});
  wall.Add<BoxCollider>().size = {20, 20, 1};
  battle.scene.Run(3);  // the crosshair doesn't say that it has lost him
  EXPECT_EQ(name->Alpha(), 0);
}

TEST_F(HudTest, ShowsThatSomebodyElseReloads) {
  const auto sign = Over("Eve").FindChild("info/playerWeaponInfoCanvasGroup");
  battle.me->PlayerWeaponController()->FocusPlayerChagned.Raise(*battle.opponent);
  battle.scene.Frames();
  EXPECT_EQ(sign->Find<CanvasGroup>()->Alpha(), 0);
  battle.room.other.Call(battle.opponent->View()->netId, To::Others, "ReloadRPC");
  battle.scene.Frames(9);  // whether one sees him is asked every eighth
  EXPECT_EQ(sign->Find<CanvasGroup>()->Alpha(), 1);
  const auto isOver = [&] { return sign->Find<CanvasGroup>()->Alpha() == 0; };
  EXPECT_TRUE(battle.scene.RunUntil(isOver, 5)) << "and it ends by itself";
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
  landBehindAMenu([&] {
    hands.Land(1, stick);
    hands.Land(2, free);
  });
  for (int i = 1; i < 20; ++i, battle.scene.Frames()) {
    hands.Move(1, stick + Vec2(0, 10) * float(i));
    hands.Move(2, free + Vec2(9, 0) * float(i));
  }
  EXPECT_GT(input->GetMoveAccel().y, 0.5f);
  EXPECT_GT(input->GetViewRotation().y, 0);
  for (const int finger : {1, 2}) hands.Lift(finger);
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

TEST_F(HudTest, ATapOnTheRingTakesTheGunThatWasChosenLast) {
  SettingsModel::Instance().CurrentConfig().NewWeaponSelection = true;
  Broadcaster::Raise(SettingsChanged{});
  battle.scene.Frames(2);
  const Ref<IPlayerWeaponController> weapons = battle.me->PlayerWeaponController();
  const Vec2 stick = Middle(*screen->Object().FindChild("_screenCanvas/edges/weapons/circle/finger"));
  const auto gunAfter = [&](Vec2 pull) {
    Input& hands = Input::Current();
    hands.Land(1, stick);
    battle.scene.Frames(2);
    EXPECT_TRUE(IsSeen("edges/weapons/circle/ring")) << "what there is to choose";
    hands.Move(1, stick + pull);
    battle.scene.Frames(2);
    hands.Lift(1);
    battle.scene.Run(2);
    EXPECT_FALSE(IsSeen("edges/weapons/circle/ring"));
    return weapons->CurrentWeapon()->SlotType();
  };
  EXPECT_EQ(gunAfter({0, 0}), WeaponSlotType::MainPrimary);
  EXPECT_EQ(gunAfter({-60, 0}), WeaponSlotType::MainSecondary);
  weapons->TrySelectMainWeapon(0);
  battle.scene.Run(2);
  EXPECT_EQ(gunAfter({0, 0}), WeaponSlotType::MainSecondary);
  const auto looksAround = [&] {
    const Vec2 free = Middle(screen->Container().buttonFire2) + Vec2(-200, 500);
    Input::Current().Land(2, free);
    for (int i = 0; i < 5; ++i, battle.scene.Frames()) Input::Current().Move(2, free + Vec2(9, 0) * float(i));
    const bool turns = input->GetViewRotation().y > 0;
    Input::Current().Lift(2);
    return turns;
  };
  EXPECT_TRUE(looksAround());
  Input::Current().Land(1, stick);
  battle.scene.Frames(2);
  EXPECT_FALSE(looksAround()) << "while one chooses";
  screen->Object().FindChild("_screenCanvas/edges/weapons/circle")->SetActive(false);
  EXPECT_TRUE(looksAround()) << "also when the ring has gone from under the finger";
}

TEST_F(HudTest, TellsWhatAHitTookFromADome) {
  SceneObject& dome = SceneObject::Create("Dome");
  const auto isTold = [&](const char* number = "34") {
    battle.scene.Frames(2);
    const auto texts = screen->Object().FindChild("_screenCanvas/marks/damagedThings")->FindAllInChildren<Text>();
    return std::ranges::any_of(texts, [number](const Ref<Text>& text) { return text->text == number; });
  };
  Broadcaster::Raise(LocalDamageMessageSended{34, false, WeaponSlotType::MainPrimary, *battle.opponent->View()});
  EXPECT_FALSE(isTold()) << "people have their own numbers";
  Broadcaster::Raise(LocalDamageMessageSended{34, false, WeaponSlotType::MainPrimary, dome.Add<NetObject>()});
  EXPECT_TRUE(isTold());
  Broadcaster::Raise(LocalDamageMessageSended{34, false, WeaponSlotType::MainPrimary, dome.Find<NetObject>()});
  EXPECT_TRUE(isTold("68")) << "a burst adds up";
  SceneObject& mine = SceneObject::Create("Mine");
  Broadcaster::Raise(LocalDamageMessageSended{5, false, WeaponSlotType::MainPrimary, mine.Add<NetObject>()});
  EXPECT_TRUE(isTold("5")) << "for each thing";
  battle.scene.Run(2);
  EXPECT_FALSE(isTold());
}

TEST_F(HudTest, AHitPointsToWhereItCameFrom) {
  const Ref<SceneObject> eye = battle.me->CameraInfo()->cameraTransform;
  const auto signs = [] {
    auto signs = Scenes::FindNamed("_damageArrowsParent")->FindAllInChildren<Image>();
    std::erase_if(signs, [](const auto& sign) { return !IsSeen(*sign) || sign->color.a == 0; });
    return signs;
  };
  for (const Vec2 way : {Vec2(1, 0), {0.7f, 0.7f}, {0, -1}, {-0.7f, -0.7f}, {-1, 0}, {0, 1}}) {  // up: ahead
    battle.me->LocalPlayerGetsDamage.Raise(
        {.Delaer = battle.opponent,
         .Damage = 10,
         .DamageSourcePosition = eye->Position() + eye->Rotation() * Vec3(way.x, 0, way.y) * 5.0f,
         .PlayerReference = eye,
         .WeaponSlotType = WeaponSlotType::MainPrimary});
    battle.scene.Frames();
    EXPECT_EQ(signs().size(), 2u) << "an arrow, and the side of the screen";
    for (const Ref<Image>& sign : signs())
      EXPECT_GT(glm::dot(Vec2(sign->Object().Up()), way), 0.9f) << sign->Object().name;
    const auto faintest = std::ranges::min(signs(), {}, [](const Ref<Image>& sign) { return sign->color.a; });
    EXPECT_LT(faintest->color.a, 0.3f) << "the side says how many there were";
    const Quat before = eye->Rotation();
    eye->SetRotation(before * FromEuler({0, glm::degrees(std::atan2(way.x, way.y)), 0}));
    battle.scene.Frames();
    const auto pointsAhead = [](const Ref<Image>& sign) { return sign->Object().Up().y > 0.9f; };
    EXPECT_TRUE(std::ranges::any_of(signs(), pointsAhead)) << "once one has turned to it";
    eye->SetRotation(before);
    battle.scene.Run(4);
    EXPECT_TRUE(signs().empty());
    Die();
    battle.scene.Run(1);
  }
}

TEST_F(HudTest, WhoLeavesTheWindowHasLetGo) {
  Input::Current().Press(MouseButton::Left, true);
  EXPECT_EQ(Story(), "shot fire ");
  Engine::Current().Pause(true);
  EXPECT_EQ(Story(), "ceased ");
}

TEST_F(HudTest, KnowsOursFromTheirs) {
  battle.hub.AddTeamScore(Team::blue, 10);
  for (const auto& [more, leader] : {std::pair(15, "_enemyWin"), {-10, "_friendWin"}}) {
    battle.hub.AddTeamScore(Team::red, more);
    for (const char* glow : {"_friendWin", "_enemyWin"})
      EXPECT_EQ(IsSeen(*Scenes::FindNamed(glow)->FindInChildren<Graphic>()), glow == std::string(leader));
  }
  EXPECT_EQ(ReadAll(screen->Object(), "friendScoreLabel"), "10 ");
  EXPECT_EQ(ReadAll(screen->Object(), "enemyScoreLabel"), "5 ");
  for (const auto& [bar, share] : {std::pair("friendScoreFill", 0.5f), {"enemyScoreFill", 0.25f}})
    EXPECT_EQ(Scenes::FindNamed(bar)->Find<Image>()->FillAmount(), share) << "of what ends the battle";

  StatPlayer& bobs = battle.mate->PointsController()->StatInfo();
  bobs.points = 10;
  bobs.kills = 3;
  bobs.assists = 2;
  bobs.deaths = 1;
  battle.opponent->PointsController()->StatInfo().points = 30;
  for (const auto& [player, ping] : {std::pair(battle.mate, 20), {battle.me, 120}, {battle.opponent, 400}})
    player->PointsController()->StatInfo().ping = static_cast<std::int16_t>(ping);
  Key('\t', true);
  battle.scene.Frames(2);
  EXPECT_EQ(ReadAll(Gui().TryGet<TableScoreController>()->Object(), "nickName"), "Bob Ann Eve ");
  EXPECT_EQ(battle.Faces(Gui().TryGet<TableScoreController>()->Object()), "Bob Ann Eve ");
  EXPECT_EQ(Scenes::FindNamed("dmTable")->Find<CanvasGroup>()->Alpha(), 0) << "of who fights for himself";
  for (const auto& [column, text] :
       {std::pair("score", "10 0 30 "), {"kills", "3 0 0 "}, {"assists", "2 0 0 "}, {"deaths", "1 0 0 "}})
    EXPECT_EQ(ReadAll(Gui().TryGet<TableScoreController>()->Object(), column), text) << column;
  std::string bars;
  for (const Ref<Image>& bar : Gui().TryGet<TableScoreController>()->Object().FindAllInChildren<Image>())
    if (bar->Object().Parent()->name == "pingView" && IsSeen(*bar)) bars += bar->color.a == 1 ? '|' : '.';
  EXPECT_EQ(bars, "|||||.|..") << "three tell how good each one's connection is";
  EXPECT_EQ(ReadAll(*Scenes::FindNamed("_myInfoBar")->Parent(), "nickName"), "Ann ");
  battle.hub.RemovePlayer(*battle.mate->model);
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_EQ(ReadAll(Gui().TryGet<TableScoreController>()->Object(), "nickName"), "Ann Eve ") << "he has left";

  battle.mate->avatar = 6;
  battle.mate->AvatarUpdated.Raise();
  const Ref<Sprite> face = Resources::Load<AvatarContainer>("Data/AvatarContainer")->At(6);
  EXPECT_TRUE(std::ranges::any_of(Over("Bob").FindAllInChildren<Image>(Which::All),
                                  [&](const auto& image) { return image->sprite == face; }));

  battle.opponent->health.hp = 250;
  battle.opponent->PlayerHealthUpdated.Raise(true);
  EXPECT_EQ(FillOf(Over("Eve"), "info/hpBar/m_ActualFill"), 0.25f);
  EXPECT_EQ(FillOf(Over("Eve"), "info/armorBar/m_ActualFill"), 1);
  for (const Ref<EnemyInfoController>& info : Scenes::FindAll<EnemyInfoController>()) {
    const SceneObject& over = info->Object();
    const auto name = over.FindChild("info/labelName")->Find<Text>();
    const bool isTheirs = name->text == "Eve";
    EXPECT_EQ(IsRed(name->color), isTheirs);
    EXPECT_EQ(IsRed(over.FindChild("info/hpBar/m_ActualFill")->Find<Image>()->color), isTheirs);
  }
}

struct HudOfPoints : HudTest {
  HudOfPoints() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamDeathmatchTakePoint) {}
};

TEST_F(HudOfPoints, TellsWhoseEachIs) {
  std::set<std::string> letters;
  for (const Ref<Image>& sign : screen->Object().FindAllInChildren<Image>())
    if (sign->Object().name == "m_ZoneNumberImage") letters.insert(sign->sprite->name);
  EXPECT_EQ(letters.size(), FindController<IControlPointCollection>()->ControlPoints().size());
  const Ref<IControlPoint> point = FindController<IControlPointCollection>()->ControlPoints().front();
  for (const Ref<TestPlayer>& holder : {battle.mate, battle.opponent}) {
    for (const Ref<TestPlayer>& player : {battle.me, battle.mate, battle.opponent})
      player->Object().SetPosition(player == holder ? point->Position() : Vec3(99));
    battle.scene.Run(8);
    const char* whose = holder == battle.opponent ? "Red" : "Blue";
    EXPECT_EQ(Scenes::FindNamed("m_Fill")->Find<Image>()->FillAmount(), 1) << "all of it";
    for (const char* sign : {"m_PointImage", "m_Fill"})
      EXPECT_THAT(Scenes::FindNamed(sign)->Find<Image>()->sprite->name, testing::HasSubstr(whose)) << sign;
    const SceneObject& ground = dynamic_cast<Component&>(*point).Object();
    const auto color = ground.FindInChildren<Renderer>()->FirstMaterial()->Get<Vec4>("_Color");
    EXPECT_EQ(color.x > color.z, holder == battle.opponent);
  }
}

TEST_F(HudOfPoints, TellsWhoStandsInOneThatItIsContested) {
  const Vec3 point = FindController<IControlPointCollection>()->ControlPoints().front()->Position();
  battle.mate->model->IsLocal = true;  // a bot of this client
  battle.mate->model->IsPlayer = false;
  for (const bool isThere : {false, true}) {
    for (const Ref<TestPlayer>& player : {battle.mate, battle.opponent}) player->Object().SetPosition(point);
    battle.me->Object().SetPosition(isThere ? point : Vec3(99));
    battle.scene.Run(1.5);
    EXPECT_EQ(Scenes::FindNamed("contested")->Find<Text>()->IsEnabled(), isThere);
  }
}

struct HudOfWagon : HudTest {
  HudOfWagon() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamWagonCapture) {}
};

TEST_F(HudOfWagon, TellsBlueToPushItAndWhenTheTimeIsUp) {
  EXPECT_EQ(Scenes::FindNamed("wagonMark")->FindInChildren<Text>()->text, Locale::TryGet("capture_text"));
  EXPECT_EQ(Read("top/wagon/told/_message"), Locale::TryGet("payload_push"));
  for (const float seconds : {5, 300}) {  // where the last ones are counted it has no room
    battle.mode.timeToEnd = seconds;
    battle.scene.Frames(2);
    EXPECT_EQ(IsSeen("edges/top/wagon/told"), seconds > 5);
  }
  const auto shareOf = [](const char* bar) {
    const UiRect& whole = *RectOf(*Scenes::FindNamed(bar));
    return RectOf(*whole.Object().FindChild("_progressLine"))->Size().x / whole.Size().x;
  };
  for (const bool rolls : {false, true}) {
    ByteWriter state;
    state.Put(/*distance=*/rolls ? 9.0f : 0.0f, /*captured=*/rolls ? 1.0f : 0.5f, /*sinceLeft=*/0.0f);
    ByteReader told(state.Written());
    dynamic_cast<NetState&>(*FindController<IWagonController>()).ReadState(told);
    battle.scene.Frames(2);
    EXPECT_EQ(IsSeen("edges/top/wagon/track/_mainGroup"), rolls) << "how far it has come";
    EXPECT_NEAR(shareOf("_captureProgressBar"), rolls ? 1 : 0.5f, 0.05f);
  }
  EXPECT_NEAR(shareOf("_wagonProgressBar"), FindController<IWagonController>()->DistanceRatio(), 0.05f);
  std::string crowd;
  for (const auto& [blue, red] : {std::pair(true, false), {true, true}, {true, false}, {false, false}}) {
    const Vec3 wagon = FindController<IWagonController>()->Wagon()->Position();
    for (const Ref<TestPlayer>& player : {battle.me, battle.mate, battle.opponent})
      player->Object().SetPosition((player == battle.opponent ? red : blue) ? wagon : Vec3(99));
    battle.scene.Frames(3);
    for (const Ref<Graphic>& sign : Scenes::FindNamed("_stateTransorm")->FindAllInChildren<Graphic>()) {
      const auto text = sign->Object().Find<Text>();
      if (IsSeen(*sign)) crowd += (text ? text->text : sign->Object().name) + " ";
    }
  }
  EXPECT_EQ(crowd, "2 fight 2 cart ") << "who is at it";
  const auto isOvertimeTold = [&] { return IsSeen("edges/top/wagon/_overtime"); };
  EXPECT_FALSE(isOvertimeTold());
  FindController<IOvertimeController>()->OvertimeStarted.Raise();
  EXPECT_TRUE(isOvertimeTold());
}

struct HudOfWagonForRed : HudTest {
  HudOfWagonForRed() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamWagonCapture, Team::red) {}
};

TEST_F(HudOfWagonForRed, TellsToStopIt) {
  ByteWriter state;
  state.Put(/*distance=*/9.0f, /*captured=*/1.0f, /*sinceLeft=*/0.0f);
  ByteReader told(state.Written());
  dynamic_cast<NetState&>(*FindController<IWagonController>()).ReadState(told);
  battle.scene.Frames(2);
  EXPECT_EQ(Scenes::FindNamed("wagonMark")->FindInChildren<Text>()->text, Locale::TryGet("defend_text"));
}

struct HudOfThings : HudTest {
  HudOfThings() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamCAC) {}
  void Give(const TestPlayer& player, int more) {
    Room& room = Room::Current();
    room.SetMaster(*room.Player(battle.opponent->View()->Owner()));  // who counts
    battle.scene.Frames(8);
    const SceneObject& manager = dynamic_cast<Component&>(*FindController<IStuffManager>()).Object();
    battle.room.other.Call(manager.Find<NetObject>()->netId, To::All, "UpdateInfo",
                           {player.View()->Owner().number, static_cast<std::int16_t>(more)});
    battle.scene.Frames(5);
  }
};

TEST_F(HudOfThings, TellsHowManyOneHasAndNeeds) {
  for (const int count : {5, 2}) {
    FindController<IStuffManager>()->LocalStuffCountUpdated.Raise(count);
    EXPECT_EQ(Read("top/teams/mine/carried/labelCurrent"), std::to_string(count));
  }
  EXPECT_EQ(Read("top/teams/mine/carried/labelMax"), "20");
  EXPECT_EQ(Scenes::FindNamed("lostText")->Find<Text>()->text, "-3");
  const SceneObject& number = *Scenes::FindNamed("carried")->FindChild("labelCurrent");
  EXPECT_TRUE(battle.scene.RunUntil([&] { return number.LocalScale().x > 1; }, 1));
  battle.scene.Run(2);
  EXPECT_EQ(number.LocalScale(), Vec3(1)) << "it swells only for a moment";
}

TEST_F(HudOfThings, TellsWhatAFriendHasAndThroughWallsIfNobodyHasMore) {
  const SceneObject& eye = battle.me->CameraInfo()->mainCamera->Object();
  battle.mate->Object().SetPosition(eye.Position() + eye.Forward() * 6.0f);
  const SceneObject& carried = *Over("Bob").FindChild("_playerStuffCountView/_group");
  const struct {
    Ref<TestPlayer> who;
    int more;
    bool isVisible, isTold;
  } steps[] = {{battle.mate, 3, false, true}, {battle.me, 5, false, false}, {battle.me, 1, true, true}};
  for (const auto& [who, more, isVisible, isTold] : steps) {
    battle.mate->isVisible = isVisible;
    Give(*who, more);
    EXPECT_EQ(IsSeen(*carried.FindChild("icon")->Find<Image>()), isTold) << who->NickName() << " " << more;
  }
  EXPECT_EQ(carried.FindChild("_text")->Find<Text>()->text, "3");
}

TEST_F(HudOfThings, TellsThroughWallsWhichOpponentHasTheMost) {
  TestPlayer& eve = *battle.opponent;
  eve.isVisible = false;
  const auto seen = [&] {
    battle.scene.Frames(5);
    std::string signs;
    for (const Ref<Graphic>& sign : Over("Eve").FindAllInChildren<Graphic>())
      if (IsSeen(*sign)) signs += sign->Object().name + " ";
    return signs;
  };
  Give(*battle.me, 2);
  Give(eve, 2);
  EXPECT_EQ(seen(), "") << "I have as many";
  Give(eve, 1);
  EXPECT_EQ(seen(), "icon _text ") << "neither her name nor her health";
  const SceneObject& number = *Over("Eve").FindChild("_playerStuffCountView");
  EXPECT_NEAR(Middle(number).x, Middle(Over("Eve")).x, 1) << "one sees where she is";
  battle.mate->Object().SetPosition(eve.Object().Position() + Vec3(0, 0, 0.2f));
  battle.scene.Frames(5);
  EXPECT_TRUE(Over("Bob").FindChild("info/labelName")->Find<Text>()->IsEnabled()) << "a hidden name takes no place";
  eve.isInvisible = true;
  EXPECT_EQ(seen(), "");
  eve.isInvisible = false;
  eve.isBot = true;
  EXPECT_EQ(seen(), "") << "her host has them";
  eve.isBot = false;
  Give(*battle.mate, 4);
  EXPECT_EQ(seen(), "") << "Bob has more";
}

struct HudOfEachForHimself : HudTest {
  HudOfEachForHimself() : HudTest(/*hasTouchScreen=*/true, GameModeType::Deathmatch) {}
};

TEST_F(HudOfEachForHimself, ShowsWhoLeadsAndOneself) {
  for (const auto& [player, points, place] :
       {std::tuple(battle.opponent, 15, 1), {battle.mate, 10, 2}, {battle.me, 5, 3}}) {
    player->PointsController()->StatInfo().points = static_cast<std::int16_t>(points);
    player->PointsController()->StatInfo().position = static_cast<std::uint8_t>(place);
  }
  battle.hub.PlayerInfoChanged.Raise();
  const SceneObject& scores = *screen->Object().FindChild("_screenCanvas/edges/top/alone");
  EXPECT_EQ(ReadAll(scores, "labelPos"), "1 3 ");
  EXPECT_EQ(ReadAll(scores, "labelName"), "Eve Ann ");
  EXPECT_EQ(ReadAll(scores, "labelScore"), "15 5 ");
  EXPECT_EQ(Scenes::FindNamed("fillScoreSprite")->Find<Image>()->FillAmount(), 0.75f) << "of 20";
  std::vector<float> blue;  // as only oneself is
  for (const Ref<Image>& back : scores.FindAllInChildren<Image>())
    if (back->Object().name == "spriteMainSprite") blue.push_back(back->color.b);
  EXPECT_THAT(blue, testing::ElementsAre(testing::Lt(0.2f), testing::Gt(0.2f)));
  battle.me->PointsController()->StatInfo().points = 19;
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_EQ(ReadAll(scores, "labelName"), "Ann Eve ") << "who leads sees who follows";
}

TEST_F(HudTest, ListsWhoDefeatedWhom) {
  SceneObject::Create("Icons").Add("WeaponVisualHelper");
  SettingValue<bool>& others = TheGame::ioc().getClass<IClientSettings>()->Controls().ShowOtherKills;
  for (const bool areShown : {false, true}) {
    others.SetValue(areShown);
    Broadcaster::Raise(LocalPlayerBecomesDead{
        {.Killer = battle.opponent, .Victim = battle.mate, .KillerName = "Eve", .VictimName = "Bob"}});
    battle.scene.Frames();
    EXPECT_EQ(ReadAll(screen->Object(), "labelKillerName"), areShown ? "Eve " : "");
    EXPECT_EQ(ReadAll(screen->Object(), "labelKilledName"), areShown ? "Bob " : "");
  }
  EXPECT_FALSE(IsSeen("news/killed")) << "that is for one's own deeds";
  others.SetValue(false);
  Broadcaster::Raise(LocalPlayerBecomesDead{{.Killer = battle.me, .Victim = battle.opponent, .VictimName = "Eve"}});
  battle.scene.Run(1);
  EXPECT_TRUE(IsSeen("news/killed"));
  EXPECT_EQ(ReadAll(screen->Object(), "labelKilledName"), "Bob Eve ") << "they are listed in any case";
  for (const char* name : {"labelKillerName", "labelKilledName"})
    EXPECT_EQ(IsRed(Scenes::FindNamed(name)->Find<Text>()->color), name == std::string("labelKillerName"));
  Broadcaster::Raise(LocalPlayerBecomesDead{{.Killer = battle.me, .Victim = battle.opponent, .VictimName = "Zoe"}});
  for (const char* name : {"Eve", "Zoe"}) {
    EXPECT_EQ(Scenes::FindNamed("TextKilledPlayerNickname")->Find<Text>()->text, name) << "one after the other";
    battle.scene.Run(4);
  }
  EXPECT_EQ(ReadAll(screen->Object(), "labelKillerName"), "") << "that is long ago";
  Broadcaster::Raise(LocalPlayerBecomesDead{
      {.Killer = battle.opponent, .Victim = battle.me, .KillerName = "Eve", .VictimName = "Ann"}});
  battle.scene.Frames();
  EXPECT_EQ(ReadAll(screen->Object(), "labelKillerName"), "Eve ") << "one wants to know who it was";
}

TEST_F(HudTest, ShowsWithWhatSomebodyWasDefeated) {
  Component& icons = *SceneObject::Create("Icons").Add("WeaponVisualHelper");
  const Json common = Json::parse(*ReadFile("build/content/resources/Battle/Common.prefab"));
  for (const auto& [field, value] : common["components"]["WeaponVisualHelper"].items())
    EXPECT_TRUE(SetField(icons, field, value.dump()));
  const auto pictureOf = [&](WeaponSlotType slot) -> std::string {
    Broadcaster::Raise(
        LocalPlayerBecomesDead{{.Killer = battle.opponent, .Victim = battle.mate, .WeaponSlotType = slot}});
    battle.scene.Frames();
    std::string picture;  // in the last row
    for (const Ref<Image>& image : screen->Object().FindAllInChildren<Image>())
      if (image->Object().name == "_weaponImage") picture = image->sprite ? image->sprite->name : "none";
    return picture;
  };
  for (const ServerWeaponContainer& gun : WeaponConfigs().All()) {
    MainWeaponModel& held = battle.opponent->model->Weapons.MainWeapons[1];
    held.ServerContainer = gun;
    const auto* preset = dynamic_cast<const IWeaponPreset*>(held.Preset().Get());
    if (preset) EXPECT_EQ(pictureOf(WeaponSlotType::MainSecondary), EnumName(preset->Type())) << gun.ResourceName();
  }
  EXPECT_EQ(pictureOf(WeaponSlotType::Melee), "Melee");
  EXPECT_EQ(pictureOf(WeaponSlotType::Ability), "Grenade");
}

TEST_F(HudTest, TellsEverythingThatAKillWasWorth) {
  const std::vector<ComboInfo>& all = battle.hub.GetComboInfo().combos;
  battle.me->KillsController()->ComboInfoCalculated.Raise({all[0], all[1], all[2]});
  std::set<std::string> told;
  const Text& words = *Scenes::FindNamed("labelInfoAction")->Find<Text>();
  for (int frame = 0; frame < 8 * 60; ++frame, battle.scene.Frames()) told.insert(words.text);
  EXPECT_EQ(told.size(), 4u) << "besides what stood there";

  const ComboInfo &grenade = *battle.hub.GetComboInfo().GetInfoCombo(ComboType::GrenadeKill),
                  &help = *battle.hub.GetComboInfo().GetInfoCombo(ComboType::Assist);
  for (const ComboInfo& deed : {grenade, help}) {
    for (int times = 0; times < 2; ++times) battle.me->KillsController()->ComboInfoCalculated.Raise({deed});
    battle.scene.Run(1);
    const bool isKill = deed.trigger == ComboType::GrenadeKill;
    EXPECT_EQ(Scenes::FindNamed("_skullImage")->Find<Image>()->IsEnabled(), isKill) << "who helps kills nobody";
    const int points = deed.addedPoints * (isKill ? 2 : 1);  // one grenade has hit both
    EXPECT_THAT(words.text, testing::HasSubstr("+ " + std::to_string(points)));
    EXPECT_EQ(words.text.ends_with(" x2"), isKill);
    battle.scene.Run(8);
  }
}

TEST_F(HudTest, TheGunsHaveKeysOfTheirOwn) {
  for (int half = 0; half < 2; ++half, battle.scene.Frames()) Input::Current().Scroll({0, -0.5f});
  EXPECT_EQ(Story(), "weapon ") << "once for a notch of the wheel, also downwards and in a touchpad's halves";
  for (const char key : {'2', '1'}) {
    Key(key, true);
    battle.scene.Run(2);
    EXPECT_EQ(battle.me->PlayerWeaponController()->CurrentWeapon()->SlotType(),
              key == '1' ? WeaponSlotType::MainPrimary : WeaponSlotType::MainSecondary);
  }
  const SceneObject& list = *screen->Object().FindChild("_screenCanvas/edges/weapons/slots/row");
  const auto picture = [&](const char* slot) { return list.FindChild(slot)->FindInChildren<TextureImage>()->texture; };
  EXPECT_NE(picture("first/mainImage"), picture("second/mainImage"));
  for (const auto& [slot, look] : {std::pair("first", "slotOn"), {"second", "slot"}})
    EXPECT_EQ(list.FindChild(slot)->FindChild("imageBack")->Find<Image>()->sprite->name, look) << "the one in hand";
  const IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
  weapons.MainWeapons()[1]->TryChangeAmmo(-weapons.MainWeapons()[1]->CurrentClipAmmo());
  weapons.CurrentWeapon()->TryChangeAmmo(-1);
  Key('2', false), Key('2', true);
  battle.scene.Run(2);
  EXPECT_EQ(weapons.CurrentWeapon()->SlotType(), WeaponSlotType::MainSecondary) << "also to load it";
  weapons.MainWeapons()[0]->RestoreFormSnapshot({});
  weapons.CurrentWeapon()->TryChangeAmmo(1);
  Key('1', false), Key('1', true);
  battle.scene.Run(2);
  EXPECT_EQ(weapons.CurrentWeapon()->SlotType(), WeaponSlotType::MainSecondary) << "the other one has nothing to fire";
}

TEST_F(HudTest, MarksWhomAScannerShowsUntilItNoLongerDoesOrHeLeaves) {
  const auto countMarks = [&] {
    battle.scene.Frames(2);
    const Ref<SceneObject> marks = screen->Object().FindChild("_screenCanvas/marks/scannerView");
    return marks->FindAllInChildren<GenericAnnotation>().size();
  };
  for (const bool isMarked : {true, false, true}) {
    ByteWriter state;
    state.Put(isMarked);
    ByteReader told(state.Written());
    battle.opponent->Object().Find<RadarInstance>()->ReadState(told);
    EXPECT_EQ(countMarks(), isMarked ? 1u : 0u);
    EXPECT_EQ(IsSeen(*Over("Eve").FindChild("info/hpBar/m_ActualFill")->Find<Image>()), isMarked) << "and how he is";
  }
  const Ref<SceneObject> name = Over("Eve");
  battle.opponent->Object().Destroy();
  EXPECT_EQ(countMarks(), 0u);
  EXPECT_FALSE(name);
}

TEST_F(HudTest, SeesAsWideAsOneWishes) {
  const float& sees = battle.me->CameraInfo()->mainCamera->fieldOfView;
  int& wished = SettingsModel::Instance().CurrentConfig().FOVPlayer;
  wished += 10;
  Broadcaster::Raise(SettingsChanged{});
  EXPECT_EQ(sees, static_cast<float>(wished));
  battle.input.eAim.Raise();
  battle.scene.Run(1.5);
  const float aiming = sees;
  EXPECT_LT(aiming, static_cast<float>(wished));
  Broadcaster::Raise(SettingsChanged{});
  battle.scene.Frames();
  EXPECT_FLOAT_EQ(sees, aiming) << "who turns the music down goes on aiming";
}

TEST_F(HudTest, OffersASlideToWhoRuns) {
  const Button& button = *screen->Container().tackle->Object().FindInChildren<Button>();
  battle.opponent->Object().SetPosition({20, 0.9f, 0});  // out of the way
  for (int slide = 0; slide < 2; ++slide) {
    EXPECT_FALSE(button.interactable);
    EXPECT_EQ(button.Object().FindChild("_cooldownText")->Find<Text>()->text, "");
    battle.input.move = {0, 1};
    battle.scene.Run(1.5);
    EXPECT_TRUE(button.interactable) << slide;
    battle.input.Tackle.Raise();
    battle.input.move = {0, 0};
    battle.scene.Run(6);
  }
}

TEST_F(HudTest, OffersTheKnifeBesideSomebodyOnly) {
  const Ref<UIButtonController> knife = screen->Container().buttonMelle;
  for (const char* when : {"at first", "after somebody has gone while the thumb was there"}) {
    for (const bool isThere : {true, false}) {
      battle.me->PlayerWeaponController()->MeleeAvaliableStateChanged.Raise(isThere);
      EXPECT_EQ(knife->Object().IsActive(), isThere);
      battle.scene.Frames(2);
      if (isThere) Input::Current().Land(1, Middle(knife));
      battle.scene.Run(0.2);
      EXPECT_EQ(Story(), isThere ? "knife " : "") << when;
    }
    Input::Current().Lift(1);
    battle.scene.Frames(2);
  }
}

TEST_F(HudTest, OffersToAimWithWhatHasASight) {
  IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
  const auto preset = TheGame::ioc().getClass<IWeaponFactory>()->GetWeaponPreset(TestEquipment::Rifle);
  for (const bool hasSight : {false, true}) {
    dynamic_cast<WeaponContainer&>(*preset).isAimAvailable = hasSight;
    weapons.MainWeaponSelected.Raise(*weapons.CurrentWeapon());
    EXPECT_EQ(screen->Container().buttonZoom->Object().IsActive(), hasSight);
  }
}

TEST_F(HudTest, TellsHowManyMetresTooFarAnEnemyIs) {
  IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
  IWeaponController& gun = *weapons.CurrentWeapon();
  const std::string sign = "aim/notAiming/crosshairMoveController/_distanceBlockStateSprite";
  const float reach = gun.EquippedWeaponData().ServerContainer.MaxDistance();
  weapons.Updated.Raise(gun, {.crosshairState = CrosshairState::DistanceBlock, .hitDistance = reach + 3.5f});
  EXPECT_TRUE(IsSeen(sign));
  EXPECT_EQ(Scenes::FindNamed("_distanceBlockStateText")->Find<Text>()->text, "4m");
  battle.scene.Frames(2);
  EXPECT_FALSE(IsSeen(sign)) << "he has come closer";
}

TEST_F(HudTest, MarksOnesOwnKillsAtTheCrosshair) {
  for (const bool isMine : {false, true}) {
    Broadcaster::Raise(KillLocalEnemy{isMine, {}});
    battle.scene.Frames(3);
    EXPECT_EQ(IsSeen("aim/hitTicks/ticks"), isMine);
  }
}

TEST_F(HudTest, TicksWidenWhileOneHitsTheSamePlayer) {
  const SceneObject& tick = *Scenes::FindNamed("hitTicks")->FindChild("ticks")->Children().front();
  const auto widthAfterHit = [&](TestPlayer& victim) {
    Broadcaster::Raise(DealDamageToSomebody{Ref<IGamePlayerController>(victim)});
    return tick.LocalScale().x;
  };
  const float first = widthAfterHit(*battle.opponent), second = widthAfterHit(*battle.opponent);
  EXPECT_GT(second, first);
  EXPECT_GT(widthAfterHit(*battle.opponent), second);
  EXPECT_EQ(widthAfterHit(*battle.me), first) << "somebody else";
}

TEST_F(HudTest, LeadsToScoreAndMenuUntilOneDies) {
  const auto tap = [&](const std::string& button) {
    Input::Current().Tap(Middle(*screen->Object().FindChild("_screenCanvas/edges/" + button)));
    battle.scene.Run(0.6);
  };
  const auto escape = [&] {
    for (const bool down : {true, false}) Input::Current().Press(KeyCode::Escape, down), battle.scene.Run(0.6);
  };
  tap("top/openTable");
  EXPECT_TRUE(Gui().TryGet<TableScoreController>());
  escape();
  EXPECT_FALSE(Gui().ModalWindowOpened());
  tap("pause");
  EXPECT_EQ(Gui().LastOpenedGui(), "PauseScreen");
  escape();
  EXPECT_FALSE(Gui().ModalWindowOpened());
  escape();
  EXPECT_TRUE(Gui().ModalWindowOpened()) << "the same menu";
  Die();
  battle.scene.Run(1);
  EXPECT_FALSE(Gui().ModalWindowOpened()) << "it would be another life's";
}

TEST_F(HudTest, MarksEachHitForAMoment) {
  const SceneObject& hits = *Scenes::FindNamed("hits");
  const auto isMarked = [&] {
    const auto marks = hits.FindAllInChildren<Image>();
    return std::ranges::any_of(marks, [](const auto& mark) { return mark->IsEnabled(); });
  };
  const auto gun = TheGame::ioc().getClass<IWeaponFactory>()->GetWeaponPreset(TestEquipment::Rifle);
  for (int hit = 0; hit < 20; ++hit) {
    dynamic_cast<WeaponContainer&>(*gun).type = hit % 2 == 0 ? WeaponType::Pistol : WeaponType::Rifle;
    battle.me->PlayerWeaponController()->SendShootInfo({.position = {0, 1, 10}, .isEnemy = true});
    EXPECT_TRUE(isMarked()) << hit;
    battle.scene.Run(0.3);
    EXPECT_FALSE(isMarked()) << hit;
  }
}

TEST_F(HudTest, ARingClosesAroundWhomOnesGunWouldFireAtByItself) {
  const UiRect& ring = *RectOf(*screen->Object().FindChild("_screenCanvas/aim/notAiming/autoAimIndicator/near"));
  const auto widthWith = [&](Vec3 opponent, bool isDead) {
    battle.opponent->isDead = isDead;
    battle.opponent->Object().SetPosition(opponent);
    battle.scene.Run(2);
    return ring.Size().x;
  };
  constexpr Vec3 Behind{0, 0.9f, -10}, Beside{1.2f, 0.9f, 10};
  const float open = widthWith(Behind, /*isDead=*/false);
  battle.mate->Object().SetPosition(Beside);
  EXPECT_EQ(widthWith(Behind, /*isDead=*/false), open) << "it fires at no friend";
  battle.mate->Object().SetPosition(Behind);
  EXPECT_LT(widthWith(Beside, /*isDead=*/false), open - 10);
  EXPECT_TRUE(IsSeen("aim/notAiming/autoAimIndicator/near"));
  EXPECT_EQ(widthWith(Beside, /*isDead=*/true), open);
  IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
  for (const bool isOn : {true, false}) {
    TheGame::ioc().getClass<IClientSettings>()->Controls().AutoShoot.SetValue(isOn);
    battle.scene.Run(1);
    EXPECT_EQ(IsSeen("aim/notAiming/autoAimIndicator/near"), isOn);
    weapons.MainWeaponShot.Raise(*weapons.CurrentWeapon());
    battle.scene.Frames(2);
    EXPECT_EQ(IsSeen("aim/notAiming/shotRing"), isOn) << "it opens with each shot";
  }
}

TEST_F(HudTest, ShowsWhatAGunWaitsForUntilItIsOver) {
  IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
  IWeaponController& gun = *weapons.CurrentWeapon();
  battle.opponent->Object().SetPosition({0, 0.9f, -10});  // it doesn't fire by itself
  const SceneObject& pause = *screen->Object().FindChild("_screenCanvas/aim/weaponCooldown");
  for (const bool dies : {false, true}) {
    weapons.CooldownStarted.Raise(gun, 2);
    battle.scene.Run(1);
    EXPECT_NEAR(FillOf(pause, "bar"), 0.5f, 0.05f);
    dies ? battle.me->LocalPlayerStartDying.Raise({}) : battle.scene.Run(1.5);
    EXPECT_FALSE(pause.IsActive()) << dies;
  }
  const SceneObject& ring = *screen->Object().FindChild("_screenCanvas/aim/weaponShootCooldown");
  const auto width = [&] {
    battle.scene.Run(0.3);
    return ring.IsActive() ? RectOf(ring)->Size().x : 0;
  };
  gun.ShowCooldownToShoot.Raise(1);
  const float first = width(), closer = width();
  EXPECT_LT(closer, first) << "it takes aim";
  gun.HideCooldownShoot.Raise(1);
  EXPECT_GT(width(), closer) << "and gives up";
  battle.scene.Run(1);
  EXPECT_EQ(width(), 0);

  const Image& sprint = *Scenes::FindNamed("sprint")->FindChild("filling/background")->Find<Image>();
  battle.input.move = {0, 1};
  EXPECT_TRUE(battle.scene.RunUntil([&] { return sprint.IsEnabled(); }, 1)) << "one is about to run";
  battle.input.move = {0, 0};
  battle.scene.Frames(5);
  EXPECT_FALSE(sprint.IsEnabled());
}

TEST_F(HudTest, TellsOfTheBatteryAndWhenTheServersStop) {
  const SceneObject& edges = *screen->Object().FindChild("_screenCanvas/edges");
  Device::Current().battery = 0.2f;
  Device::Current().charging = false;
  battle.scene.Run(6);
  EXPECT_EQ(FillOf(edges, "battery/image"), 0.2f);
  EXPECT_LT(edges.FindChild("battery/image")->Find<Image>()->color.g, 0.5f) << "red: it won't last for long";
  EXPECT_FALSE(IsSeen("edges/battery/_chargeImage"));
  EXPECT_FALSE(IsSeen("edges/maintenance"));
  Locale::Load("en", "en");
  Broadcaster::Raise(Maintenance{static_cast<std::int64_t>(Clock::Utc()) + 570});
  battle.scene.Frames(2);
  EXPECT_THAT(Read("maintenance/_maintenanceText"), testing::HasSubstr("9 min"));
}

TEST_F(HudTest, TheAbilityIsReadyOnceItIsCharged) {
  const Button& button = *screen->Container().buttonGrenade->Object().FindInChildren<Button>();
  for (const bool isCharged : {false, true}) {
    Charge(isCharged ? 1e9f : 0);
    EXPECT_EQ(button.interactable, isCharged);
    EXPECT_EQ(FillOf(button.Object(), "full"), isCharged);
  }
}

TEST_F(HudTest, AsksWhoHasAnAidKitToUseItAndGlowsMeanwhile) {
  Component& component = *SceneObject::Create("Kit", battle.me->Object()).Add("PlayerHealingController");
  EXPECT_TRUE(SetField(component, "_preset", R"("Abilities/ActiveAbilityPresets/AidKitAbility")"));
  auto& kit = dynamic_cast<ActiveAbilityController&>(component);
  kit.Init(*battle.me);
  const SceneObject& button = screen->Container().buttonGrenade->Object();
  const Image& glow = *Scenes::FindNamed("m_HealingImage")->Find<Image>();
  battle.me->PlayerAbilityController()->ActiveAbilityUpdated.Raise(kit);
  EXPECT_EQ(button.FindChild("icon")->Find<Image>()->sprite->name, "AidKitAbility");
  battle.me->LocalPlayerNearDeathStateChanged.Raise(true);
  EXPECT_TRUE(button.FindChild("healNow")->IsActive());
  const auto glows = [&] {
    battle.scene.Run(1);
    return battle.scene.RunUntil([&] { return glow.color.a > 0; }, 1);
  };
  auto& healing = dynamic_cast<IPlayerHealingController&>(component);
  healing.AidKitActivated.Raise(dynamic_cast<const AidKitContainer&>(kit.Preset()));
  battle.me->health.desired = 700;
  battle.scene.Frames();
  EXPECT_EQ(Scenes::FindNamed("m_HealthRestoreFill")->Find<Image>()->FillAmount(), 0.7f) << "how much it will heal";
  EXPECT_TRUE(glows());
  healing.AidKitDisabled.Raise();
  EXPECT_FALSE(glows());
}

TEST_F(HudTest, PointsToAGrenadeBesideOneself) {
  const SceneObject& me = battle.me->Object();
  const std::set<bool> hidden{false}, shown{true}, blinking{false, true};
  const std::pair<Vec2, std::set<bool>> cases[] = {
      {{-4, 0}, blinking}, {{4, 0}, blinking}, {{7, 0}, shown}, {{12, 0}, hidden}, {{0, 4}, hidden}};
  for (const auto& [place, expected] : cases) {
    const Ref<SceneObject> grenade = NetObject::Create(
        "Abilities/Objects/Grenade", me.Position() + me.Right() * place.x + me.Forward() * place.y, Quat(1, 0, 0, 0));
    grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
    battle.scene.Frames(3);
    const Ref<SceneObject> sign = screen->Object().FindChild("_screenCanvas/marks/grenades")->Children().back();
    std::set<bool> looks;
    for (int i = 0; i < 40; ++i, battle.scene.Frames())
      looks.insert(IsSeen(*sign->FindChild("invisibleRoot/invisibleIcon")->Find<Image>()));
    EXPECT_EQ(looks, expected) << place.x << " " << place.y;
    if (looks.contains(true)) EXPECT_GT(RectOf(*sign)->AnchoredPosition().x * place.x, 0);
    grenade->DestroyNow();
    battle.scene.Frames(3);
    EXPECT_FALSE(sign);
  }
}

TEST_F(HudTest, AHitInTheHeadIsToldApart) {
  battle.opponent->health.armor = 0;
  std::vector<Color> colours;
  for (const bool isHead : {true, false}) {
    battle.opponent->DamageDealedToRemotePlayer.Raise({.Damage = 9, .IsCritical = isHead});
    battle.scene.Frames(2);
    colours.push_back(Scenes::Find<BarDamageController>()->Number()->color);
    battle.scene.Run(2);
  }
  EXPECT_LT(colours[0].b, colours[1].b);
}

TEST_F(HudTest, EachBurstHasItsOwnDamage) {
  for (const int damage : {34, 21}) {
    for (int hit = 0; hit < 2; ++hit) battle.opponent->DamageDealedToRemotePlayer.Raise({.Damage = damage});
    battle.scene.Frames(2);
    EXPECT_EQ(Scenes::Find<BarDamageController>()->Number()->text, std::to_string(2 * damage));
    battle.scene.Run(2);
  }
}

TEST_F(HudTest, ButtonsFadeForWhoCantUseThem) {
  TestPlayer& me = *battle.me;
  const Ref<CanvasGroup> buttons = Scenes::FindNamed("uIButtonsVisibilityController")->Find<CanvasGroup>();
  IPlayerWeaponController& weapons = *me.PlayerWeaponController();
  IActiveAbilityController& ability = *me.PlayerAbilityController()->ActiveAbility();
  const std::pair<std::function<void()>, bool> cases[] = {
      {[&] { me.IsStunnedChanged.Raise(true); }, false},
      {[&] { me.IsStunnedChanged.Raise(false); }, true},
      {[&] { me.LocalPlayerBecomesDead.Raise({}); }, false},
      {[&] { me.LocalPlayerRespawned.Raise(me); }, true},
      {[&] { weapons.MainWeaponSelectionStarted.Raise(*weapons.CurrentWeapon()); }, false},
      {[&] { weapons.MainWeaponSelected.Raise(*weapons.CurrentWeapon()); }, true},
      {[&] { ability.AbilityStarted.Raise(); }, false},
      {[&] { ability.AbilityFinished.Raise(); }, true},
      {[&] { me.IsStunnedChanged.Raise(true); }, false},
      {[&] { weapons.MainWeaponSelected.Raise(*weapons.CurrentWeapon()); }, false},  // he is stunned all the same
      {[&] { me.IsStunnedChanged.Raise(false); }, true},
  };
  for (const auto& [happens, areOfUse] : cases) {
    happens();
    battle.scene.Run(1);
    EXPECT_EQ(buttons->Alpha() == 1, areOfUse);
    EXPECT_EQ(buttons->blocksTouches, areOfUse);
  }
  me.PlayerWasKilled.Raise({.Killer = battle.opponent, .Victim = me});
  EXPECT_EQ(Scenes::FindNamed("dark")->Find<CanvasGroup>()->Alpha(), 1);
  battle.scene.Run(1);
  EXPECT_EQ(Scenes::FindNamed("dark")->Find<CanvasGroup>()->Alpha(), 0);
}

TEST_F(HudTest, LittleHealthIsRed) {
  const Ref<Text> health =
      screen->Object().FindChild("_screenCanvas/edges/self/health/m_CurrentValueText")->Find<Text>();
  const Color usual = health->color;
  battle.me->LocalPlayerNearDeathStateChanged.Raise(true);
  EXPECT_LT(health->color.g, usual.g);
  EXPECT_TRUE(Scenes::FindNamed("lowHealth"));
  EXPECT_FALSE(Scenes::FindNamed("healNow")) << "by a grenade?";
  battle.scene.Run(1);
  battle.me->LocalPlayerNearDeathStateChanged.Raise(false);
  battle.scene.Frames();
  EXPECT_EQ(health->color, usual);
  EXPECT_FALSE(Scenes::FindNamed("lowHealth"));
  EXPECT_EQ(health->Object().LocalScale(), Vec3(1));
}

// Address checks tell whoever still reads the player's health.
TEST_F(HudTest, TheScreenMayOutliveItsPlayer) {
  battle.me->Object().Destroy();
  battle.scene.Frames(3);
  EXPECT_TRUE(screen);
}

TEST_F(HudTest, TheTableGoesWithTheScreenOfABattleThatEnds) {
  IGuiManager& gui = *TheGame::ioc().getClass<IGuiManager>();
  Key('\t', true);
  battle.scene.Frames(2);
  EXPECT_TRUE(gui.TryGet<TableScoreController>());
  screen->CloseImmediate();
  Key('\t', false);
  battle.scene.Run(1);
  EXPECT_FALSE(gui.TryGet<TableScoreController>());
}

TEST_F(HudTest, AMenuHasTabForItselfButTheDeadSeeTheScore) {
  const auto showsTable = [&] {
    Key('\t', true);
    battle.scene.Run(1);
    const bool isShown = bool(Gui().TryGet<TableScoreController>());
    Key('\t', false);
    battle.scene.Run(1);
    return isShown;
  };
  Gui().Show<PanelDeathScreen>(DisplayMode::DialogHideScreen)->Init(*battle.me, {.KillerName = "Eve", .Seconds = 9});
  EXPECT_TRUE(showsTable());
  Gui().Show("PauseScreen");
  EXPECT_FALSE(showsTable());
}

TEST_F(HudTest, TheDeadSeeInTheScoreWhoDidItUntilTheirNextLife) {
  ControllersManager::Instance().AddController(battle.me);
  const auto death = Gui().Show<PanelDeathScreen>(DisplayMode::DialogHideScreen);
  death->Init(*battle.me, {.Killer = battle.opponent, .KillerName = "Eve", .Seconds = 9});
  const SceneObject& button = *Scenes::FindNamed("_scoreButton");
  const Vec2 place = Middle(button);
  for (int press = 0; press < 3; ++press) {
    if (press == 2) EXPECT_EQ(Middle(button), place) << "where one has found it";
    death->OnScorePressed();
    battle.scene.Run(1);
  }
  battle.mate->model->Team = battle.opponent->model->Team;
  battle.opponent->PointsController()->StatInfo().points = 30;
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_EQ(ReadAll(*Scenes::FindNamed("_killerInfoBar")->Parent(), "nickName"), "Eve ");
  battle.hub.RemovePlayer(*battle.opponent->model);
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_FALSE(Scenes::FindNamed("_killerInfoBar")) << "Bob, who moves up when she leaves, hasn't done it";
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  battle.scene.Run(1);
  EXPECT_FALSE(Gui().TryGet<TableScoreController>());
}

TEST_F(HudTest, GlowsWhileOneRecovers) {
  for (const TriggerMark mark : {TriggerMark::StartRegeneration, TriggerMark::StopRegeneration}) {
    BaseGameObject::Trigger(mark);
    battle.scene.Run(1);
    EXPECT_EQ(IsSeen("effects/healing"), mark == TriggerMark::StartRegeneration);
  }
}

TEST_F(HudTest, RoundsStandBesideTheSight) {
  const Ref<IPlayerWeaponController> weapons = battle.me->PlayerWeaponController();
  const Ref<SceneObject> rounds = screen->Object().FindChild("_screenCanvas/aimObjectsToggleController/aimAmmo");
  IWeaponController& gun = *weapons->CurrentWeapon();
  EXPECT_EQ(rounds->Find<CanvasGroup>()->Alpha(), 0);
  weapons->AimStateChanged.Raise(gun, true);
  EXPECT_EQ(rounds->Find<CanvasGroup>()->Alpha(), 1);
  const float foot = RectOf(*rounds)->WorldCorners()[0].y;
  for (const char* news : {"killed", "gained"})
    EXPECT_GT(foot, RectOf(*Scenes::FindNamed(news))->WorldCorners()[2].y) << "long ones would run into them";
  gun.TryChangeAmmo(-3);
  EXPECT_EQ(rounds->FindChild("ammoInfo/_currentAmmo")->Find<Text>()->text, std::to_string(gun.CurrentClipAmmo()));
  for (const bool isBrokenOff : {true, false}) {
    gun.Reload();
    battle.scene.Frames(2);
    if (isBrokenOff) {
      gun.DeactivateWeapon(true);
      gun.ActivateWeapon();
      gun.TryChangeAmmo(-1);
    }
    EXPECT_TRUE(battle.scene.RunUntil([&] { return !gun.IsReloading(); }, 5));
    ExpectRounds();
  }
  weapons->AimStateChanged.Raise(gun, false);
  battle.scene.Run(2);
  EXPECT_EQ(rounds->Find<CanvasGroup>()->Alpha(), 0);
  weapons->TrySelectMainWeapon(1);
  battle.scene.Run(2);
  ExpectRounds();
  for (const Ref<AbstractAmmoInfo>& info : screen->Object().FindAllInChildren<AbstractAmmoInfo>()) {
    info->SetValues(5, 12, /*rest=*/-1);
    EXPECT_EQ(info->Object().FindChild("_restAmmo")->Find<Text>()->text, "") << "a pistol's never end";
  }
  EXPECT_EQ(screen->Container().buttonToggleWeapon->Object().Find<CanvasGroup>()->Alpha(), 1);
}

TEST_F(HudTest, TheButtonTellsOfTheReloadOfTheGunInHand) {
  const Ref<IPlayerWeaponController> weapons = battle.me->PlayerWeaponController();
  weapons->TrySelectMainWeapon(1);
  battle.scene.Run(2);
  const SceneObject& ring =
      screen->Container().buttonReload->Object().FindInChildren<ReloadingBarController>()->Object();
  for (const int slot : {0, 1}) {
    weapons->MainWeapons()[slot]->ReloadingStarted.Raise();
    battle.scene.Frames(2);
    EXPECT_EQ(IsSeen(*ring.FindInChildren<Image>()), slot == 1);
    const SceneObject& other = screen->Container().buttonToggleWeapon->Object();
    EXPECT_TRUE(IsSeen(*other.FindChild("weaponViews1/reloading")->FindInChildren<Image>())) << "beside the other one";
  }
}

TEST_F(HudTest, FilmsShowNeitherTheScreenNorOnesHands) {
  const Camera& eye = *battle.me->CameraInfo()->mainCamera;
  const std::uint32_t hands = Layers::GetLayerMasks({"Personal"}).bits;
  for (const bool isShown : {false, true}) {
    SettingsModel::Instance().CurrentConfig().BattleUIEnabled = isShown;
    SettingsModel::Instance().SettingsChanged.Raise();
    EXPECT_EQ(screen->ScreenCanvas()->Object().Find<CanvasGroup>()->Alpha() > 0, isShown);
    EXPECT_EQ((eye.layers.bits & hands) != 0, isShown);
  }
}

TEST_F(HudTest, ControlsStandWhereThePlayerPutsThem) {
  IGuiManager& gui = *TheGame::ioc().getClass<IGuiManager>();
  Ref<GuiControllerBase> editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  const auto press = [&](const char* path) {
    const auto corners = RectOf(*editor->Object().FindChild(path))->WorldCorners();
    return Vec2(corners[0] + corners[2]) * 0.5f;
  };
  Input& hands = Input::Current();
  const UiRect& jump = *RectOf(screen->Container().buttonJump->Object());
  const Vec2 home = jump.AnchoredPosition(), size = jump.Size(), at = press("m_Configurator/jump");
  hands.Land(1, at);
  battle.scene.Frames(2);
  for (int i = 1; i <= 10; ++i) {
    hands.Move(1, at + Vec2(-20, 30) * float(i));
    battle.scene.Frames();
  }
  hands.Lift(1);
  battle.scene.Frames(2);
  hands.Tap(press("bar/apply"));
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
  hands.Tap(press("bar/back"));
  battle.scene.Run(1);
  Broadcaster::Raise(ButtonsConfigurationChanged{});
  EXPECT_EQ(jump.AnchoredPosition(), chosen) << "who goes back has changed nothing";

  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  editor->Object().FindChild("m_Configurator/jump")->SetPosition({5000, -900, 0});
  hands.Tap(press("bar/apply"));
  battle.scene.Run(1);
  EXPECT_EQ(jump.AnchoredPosition(), jump.Size() * Vec2(-0.5f, 0.5f))
      << "what was dragged off the screen can be reached";

  TheGame::ioc().getClass<IClientSettings>()->Controls().LayoutConfiguration.SetValue(
      R"({"m_Elements":[{"Id":"jump","Scale":1.5,"AnchoredPosition":{"x":-700,"y":300}}]})");
  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  hands.Tap(press("bar/apply"));
  battle.scene.Run(1);
  EXPECT_EQ(jump.Size(), size * 1.5f) << "who moves others leaves it as large as it was";

  editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
  battle.scene.Run(1);
  EXPECT_FALSE(editor->Object().FindInChildren<Slider>()) << "of which one?";
  hands.Tap(press("m_Configurator/jump"));
  battle.scene.Run(0.3);
  Signs signs;
  signs.Look("the large one is chosen");
  signs.ExpectStored("tests/signs/layout.txt");
  editor->Object().FindInChildren<Slider>()->Set(1.25f);
  hands.Tap(press("bar/apply"));
  battle.scene.Run(1);
  EXPECT_EQ(jump.Size(), size * 1.25f);

  for (const float end : {0.0f, 9.0f}) {
    editor = gui.Show("ButtonConfiguratorScreen", DisplayMode::DialogAddFront);
    battle.scene.Run(1);
    hands.Tap(press("m_Configurator/jump"));
    battle.scene.Run(0.3);
    Slider& slider = *editor->Object().FindInChildren<Slider>();
    slider.Set(end);
    const float share = slider.Value();
    hands.Tap(press("bar/apply"));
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
  Input::Current().Tap(Middle(*editor->Object().FindChild("bar/apply")));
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

// Whatever no test above asks for.
TEST_F(HudOfPoints, LooksAsBeforeWhileOneIsTaken) {
  const Vec3 point = FindController<IControlPointCollection>()->ControlPoints().front()->Position();
  Signs signs;
  const struct {
    const char* moment;
    bool me, mate, eve;  // who stands in it
    double seconds;
  } steps[] = {{"it begins", false, false, false, 0.3},        {"Bob takes a point", false, true, false, 2},
               {"it is ours", false, true, false, 2},          {"Eve comes to us", true, true, true, 2},
               {"she drives us out", false, false, true, 1.5}, {"it is hers", false, false, true, 6}};
  for (const auto& step : steps) {
    battle.me->Object().SetPosition(point + (step.me ? Vec3(0, 0.9f, 0) : Vec3(0, 0.9f, -9)));
    battle.mate->Object().SetPosition(point + (step.mate ? Vec3(1, 0.9f, 1) : Vec3(-3, 0.9f, 12)));
    battle.opponent->Object().SetPosition(point + (step.eve ? Vec3(-1, 0.9f, 1) : Vec3(3, 0.9f, 12)));
    battle.scene.Run(step.seconds);
    signs.Look(step.moment);
  }
  signs.ExpectStored("tests/signs/points.txt");
}

void LookAtTheWagon(HudTest& hud, const char* file) {
  const auto wagon = FindController<IWagonController>();
  Signs signs;
  const struct {
    const char* moment;
    bool blue, red;  // who stands at it
    double seconds;
  } steps[] = {{"it begins", false, false, 0.3},
               {"blue comes to the wagon", true, false, 0.6},
               {"it rolls", true, false, 3},
               {"red stops it", true, true, 2},
               {"blue leaves it", false, false, 8}};
  for (const auto& step : steps) {
    for (int frame = 0; frame < step.seconds * 60; ++frame, hud.battle.scene.Frames()) {
      const auto put = [&](const Ref<TestPlayer>& player, Vec3 there, Vec3 elsewhere) {
        const bool isThere = player->model->Team == Team::blue ? step.blue : step.red;
        player->Object().SetPosition(wagon->Wagon()->Position() + (isThere ? there : elsewhere));
      };
      put(hud.battle.me, {0, 0.9f, -1}, {0, 0.9f, -9});
      put(hud.battle.mate, {1, 0.9f, 0}, {-3, 0.9f, 12});
      put(hud.battle.opponent, {-1, 0.9f, 0}, {3, 0.9f, 12});
    }
    signs.Look(step.moment);
  }
  PhotonEventsManager::Invoke<PhotonEventsCode::StartOvertime>(To::AllKept, 0);
  hud.battle.scene.Run(1);
  signs.Look("the time is up");
  signs.ExpectStored(file);
}

TEST_F(HudOfWagon, LooksAsBeforeWhileItRolls) { LookAtTheWagon(*this, "tests/signs/wagonForBlue.txt"); }
TEST_F(HudOfWagonForRed, LooksAsBeforeWhileItRolls) { LookAtTheWagon(*this, "tests/signs/wagonForRed.txt"); }

TEST_F(HudOfThings, LooksAsBeforeWhileTheyAreCarried) {
  Signs::TakeScreen(1560, 720, /*notch=*/88);
  ControllersManager::Instance().AddController(battle.me);
  const auto rules = ModeController::Create(GameModeType::TeamCAC, {.MaxScore = 2});
  Signs signs;
  const auto look = [&](const char* moment, double seconds) {
    battle.scene.Run(seconds);
    rules->Update(battle.hub);
    battle.scene.Frames(2);
    signs.Look(moment);
  };
  look("it begins", 6);
  const auto pickUp = [&] {
    const Vec3 place = Scenes::FindAll<StuffController>().front()->Object().Position();
    battle.me->Object().SetPosition(place + Vec3(0, 0.9f, 0));
  };
  pickUp();
  look("I have one", 0.2);
  look("and look at it", 2);
  pickUp();
  look("I have two", 0.2);
  battle.me->Object().tag = PlayerTags::DEAD;
  battle.me->isDead = true;
  look("I fall", 0.3);
  signs.ExpectStored("tests/signs/things.txt");
}

TEST_F(HudOfEachForHimself, LooksAsBeforeWhileTheyScore) {
  Signs::TakeScreen(1024, 768);
  battle.scene.Run(0.3);
  Signs signs;
  signs.Look("it begins");
  const auto score = [&](const Ref<TestPlayer>& player, int points) {
    StatPlayer& row = player->PointsController()->StatInfo();
    row.points = static_cast<std::int16_t>(points);
    row.kills = static_cast<std::uint8_t>(points / 5);
    for (int place = 0; const Ref<StatPlayer>& each : battle.hub.PlayersStats())
      each->position = static_cast<std::uint8_t>(++place);
    battle.hub.PlayerInfoChanged.Raise();
    battle.scene.Run(0.3);
    signs.Look(player->NickName() + " has " + std::to_string(points));
  };
  score(battle.opponent, 10);
  score(battle.me, 15);
  Key('\t', true);
  score(battle.mate, 20);
  signs.ExpectStored("tests/signs/alone.txt");
}

TEST_F(HudTest, LooksAsBeforeInAFight) {
  TestPlayer &me = *battle.me, &eve = *battle.opponent;
  const Ref<IPlayerWeaponController> weapons = me.PlayerWeaponController();
  IWeaponController& gun = *weapons->CurrentWeapon();
  SceneObject& dome = SceneObject::Create("Dome");
  dome.Add<NetObject>();
  dome.SetPosition({2, 1, 8});
  const auto hit = [&](int damage, bool isHead) {
    eve.health.Take(damage, DamageType::DefaultWeapon);
    eve.PlayerHealthUpdated.Raise(true);
    eve.DamageDealedToRemotePlayer.Raise({.Damage = damage, .IsCritical = isHead});
    Broadcaster::Raise(DealDamageToSomebody{Ref<IGamePlayerController>(eve)});
    weapons->SendShootInfo({.position = eve.Object().Position(), .isEnemy = true});
  };
  const auto hurt = [&](int damage) {
    me.health.Take(damage, DamageType::DefaultWeapon);
    me.PlayerHealthUpdated.Raise(true);
    const Ref<SceneObject> eye = me.CameraInfo()->cameraTransform;
    me.LocalPlayerGetsDamage.Raise({.Delaer = battle.opponent,
                                    .Damage = static_cast<float>(damage),
                                    .DamageSourcePosition = eye->Position() + Vec3(5, 0, 2),
                                    .PlayerReference = eye,
                                    .WeaponSlotType = WeaponSlotType::MainPrimary});
  };
  const ComboContainer& deeds = battle.hub.GetComboInfo();
  const AbilityModel stun("StunAbility");
  Signs signs;
  const struct {
    const char* moment;
    std::function<void()> happens;
    double seconds = 0.1;
  } steps[] = {
      {"it begins", [] {}},
      {"I see Eve", [&] { me.CharacterInfo()->EnableColliders(false); }, 0.5},
      {"I hit her armour", [&] { hit(100, false); }},
      {"and again, in the head", [&] { hit(100, true); }},
      {"and then her flesh", [&] { hit(500, false); }, 0.3},
      {"she steps aside",
       [&] {
         eve.Object().SetPosition({3, 0.9f, 10});
       },
       2.5},
      {"I hit a dome",
       [&] {
         Broadcaster::Raise(LocalDamageMessageSended{34, true, WeaponSlotType::MainPrimary, dome.Find<NetObject>()});
       }},
      {"she hits me", [&] { hurt(400); }},
      {"I bleed", [&] { hurt(900), me.LocalPlayerNearDeathStateChanged.Raise(true); }, 0.3},
      {"I am healed",
       [&] {
         me.health.Heal(2000, 2000);
         me.PlayerHealthUpdated.Raise(false);
         me.LocalPlayerNearDeathStateChanged.Raise(false);
       },
       0.5},
      {"my gun waits", [&] { gun.ShowCooldownToShoot.Raise(1); }, 0.5},
      {"and gives up", [&] { gun.HideCooldownShoot.Raise(1); }, 0.3},
      {"I wait for the next shot", [&] { weapons->CooldownStarted.Raise(gun, 1); }, 0.5},
      {"I reload", [&] { gun.TryChangeAmmo(-7), gun.Reload(); }, 0.5},
      {"my ability is spent", [&] { Charge(0); }},
      {"I run",
       [&] {
         battle.input.move = {0, 1};
       },
       0.8},
      {"and faster", [] {}, 0.7},
      {"and slide", [&] { battle.input.Tackle.Raise(); }, 0.3},
      {"and run on", [] {}, 1.5},
      {"and stand",
       [&] {
         battle.input.move = {0, 0};
       },
       1},
      {"I take the other gun", [&] { weapons->TrySelectMainWeapon(1); }, 1.5},
      {"and aim", [&] { battle.input.eAim.Raise(); }, 1},
      {"and no longer", [&] { battle.input.eAimEnd.Raise(); }, 1},
      {"I defeat her",
       [&] {
         me.KillsController()->ComboInfoCalculated.Raise(
             {*deeds.GetInfoCombo(ComboType::Kill), *deeds.GetInfoCombo(ComboType::Headshot)});
         Broadcaster::Raise(LocalPlayerBecomesDead{
             {.Killer = battle.me, .Victim = battle.opponent, .KillerName = "Ann", .VictimName = "Eve"}});
         Broadcaster::Raise(KillLocalEnemy{true, {}});
       },
       0.8},
      {"I am told why", [] {}, 2},
      {"I look at the table", [&] { Key('\t', true); }, 0.5},
      {"and play by keys",
       [&] {
         Key('\t', false);
         for (const bool down : {true, false}) Input::Current().Press(MouseButton::Right, down);
       },
       0.5},
      {"she defeats me",
       [&] {
         me.isDead = true;
         me.PlayerWasKilled.Raise({.Killer = battle.opponent, .Victim = battle.me});
         me.LocalPlayerStartDying.Raise({.Killer = battle.opponent});
       },
       0.5},
      {"it was her ability",
       [&] {
         me.LocalPlayerBecomesDead.Raise({.Killer = battle.opponent,
                                          .KillerWeapon = &stun,
                                          .KillerName = "Eve",
                                          .Seconds = 3,
                                          .AutoRespawnSeconds = 5,
                                          .KillerArmor = 400,
                                          .KillerHealth = 300,
                                          .KillerMaxArmor = 400,
                                          .KillerMaxHealth = 1000,
                                          .KillerScoreVsYou = 1,
                                          .YourScoreVsKiller = 2});
       },
       1.5},
      {"I may come back", [] {}, 3},
  };
  for (const auto& [moment, happens, seconds] : steps) {
    happens();
    battle.scene.Run(seconds);
    signs.Look(moment);
  }
  signs.ExpectStored("tests/signs/fight.txt");
}

}  // namespace
}  // namespace game
