#include <functional>

#include "engine/ui/Widgets.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/hud/TestHud.h"
#include "game/hud/weapons/AmmoInfo.h"
#include "game/hud/weapons/ReloadingBarController.h"
#include "game/hud/weapons/WeaponSlotCollection.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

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

TEST_F(HudTest, ATapOnTheRingTakesTheGunThatWasChosenLast) {
  SettingsModel::Instance().CurrentConfig().NewWeaponSelection = true;
  Broadcaster::Raise(SettingsChanged{});
  battle.scene.Frames(2);
  const Ref<IPlayerWeaponController> weapons = battle.me->PlayerWeaponController();
  const Vec2 stick = MiddleOf(*screen->Object().FindChild("_screenCanvas/edges/weapons/circle/finger"));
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
  Input::Current().Land(1, stick);
  for (const float x : {50, 150, 300, 240, 180}) {
    Input::Current().Move(1, stick + Vec2(x, 0));
    battle.scene.Frames(2);
  }
  Input::Current().Lift(1);
  battle.scene.Run(2);
  EXPECT_EQ(weapons->CurrentWeapon()->SlotType(), WeaponSlotType::MainSecondary) << "moved back from far away";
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

// Each number and bar for rounds has to show those of its own gun.
void ExpectRounds(HudTest& hud) {
  hud.battle.scene.Frames(2);
  IPlayerWeaponController& weapons = *hud.battle.me->PlayerWeaponController();
  for (const Ref<Graphic>& sign : hud.screen->Object().FindAllInChildren<Graphic>()) {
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
    ExpectRounds(*this);
  }
  weapons->AimStateChanged.Raise(gun, false);
  battle.scene.Run(2);
  EXPECT_EQ(rounds->Find<CanvasGroup>()->Alpha(), 0);
  weapons->TrySelectMainWeapon(1);
  battle.scene.Run(2);
  ExpectRounds(*this);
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

TEST_F(HudTest, OffersToAimWithWhatHasASight) {
  IPlayerWeaponController& weapons = *battle.me->PlayerWeaponController();
  const auto preset = TheGame::ioc().getClass<IWeaponFactory>()->GetWeaponPreset(TestEquipment::Rifle);
  for (const bool hasSight : {false, true}) {
    dynamic_cast<WeaponContainer&>(*preset).isAimAvailable = hasSight;
    weapons.MainWeaponSelected.Raise(*weapons.CurrentWeapon());
    EXPECT_EQ(screen->Container().buttonZoom->Object().IsActive(), hasSight);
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

TEST_F(HudTest, OffersASlideToWhoRuns) {
  const Button& button = *screen->Container().tackle->Object().FindInChildren<Button>();
  battle.opponent->Object().SetPosition({20, 0.9f, 0});  // out of the player's way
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
  EXPECT_EQ(button.FindChild("charge")->Find<Image>()->overrideSprite->name, "rimGreen");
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
      {[&] { weapons.MainWeaponSelected.Raise(*weapons.CurrentWeapon()); }, false},  // the player is still stunned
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

}  // namespace
}  // namespace game
