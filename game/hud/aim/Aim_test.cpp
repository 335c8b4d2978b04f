#include "engine/render/Camera.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/hud/TestHud.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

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

TEST_F(HudTest, MarksOnesOwnKillsAtTheCrosshair) {
  for (const bool isMine : {false, true}) {
    Broadcaster::Raise(KillLocalEnemy{isMine, {}});
    battle.scene.Frames(3);
    EXPECT_EQ(IsSeen("aim/hitTicks/ticks"), isMine);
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
  battle.opponent->Object().SetPosition({0, 0.9f, -10});  // else the gun would fire by itself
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

}  // namespace
}  // namespace game
