#include <gmock/gmock.h>

#include <functional>
#include <set>

#include "engine/core/PlainText.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "game/battle/score/IKillsController.h"
#include "game/data/settings/SettingsModel.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/TestHud.h"
#include "game/meta/PlayerState.h"
#include "game/presentation/CameraInfoModel.h"
#include "tests/Signs.h"

namespace game {
namespace {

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

// The player ends before the screen: a build with AddressSanitizer fails if a widget still reads the player's health.
TEST_F(HudTest, TheScreenMayOutliveItsPlayer) {
  battle.me->Object().Destroy();
  battle.scene.Frames(3);
  EXPECT_TRUE(screen);
}

// Compares all signs on the screen with stored ones, also signs that no other test checks.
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

struct HudOfDesktop : HudTest {
  HudOfDesktop() : HudTest(/*hasTouchScreen=*/false) {}
  // False while the part is of no use: its CanvasGroup then lets touches through.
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
  // All that the player sees and feels besides the world: signs, hands, gun, field of view, and how fast the view
  // turns.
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
  TestInput& hands = battle.input;  // the guns were made before HudTest's `input`, so they listen to this one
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
  battle.opponent->Object().SetPosition({0, 0.9f, -10});  // so that the player sees no enemy
  const auto meetBob = [&] { battle.mate->Object().SetPosition(battle.me->Object().Position() + Vec3(0, -1.8f, 8)); };
  meetBob();
  battle.scene.Run(12);  // until the sign FirstSteps has gone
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

TEST_F(HudOfDesktop, SeesNothingBesideAScopeInAnyWindow) {
  battle.input.ToggleWeapon.Raise();
  battle.scene.Run(2);
  battle.input.eAim.Raise();
  battle.scene.Run(1.5);
  const SceneObject& scope = *screen->Object().FindChild("_screenCanvas/aimObjectsToggleController");
  const auto isDark = [&](Vec2 place) {
    return std::ranges::any_of(scope.FindAllInChildren<Image>(), [&](const Ref<Image>& image) {
      return IsSeen(*image) && RectOf(image->Object())->Contains(place);
    });
  };
  for (const auto& [width, height] : {std::pair(1280, 720), {1280, 1024}, {960, 1040}, {500, 900}, {3440, 1440}}) {
    Window::Resize(width, height);
    battle.scene.Frames(2);
    for (const Vec2 edge : {Vec2(0.5f, 0.001f), {0.5f, 0.999f}, {0.001f, 0.5f}, {0.999f, 0.5f}, {0.001f, 0.001f}})
      EXPECT_TRUE(isDark(edge * Vec2(width, height))) << width << "x" << height << " at " << edge.x << ", " << edge.y;
  }
}

}  // namespace
}  // namespace game
