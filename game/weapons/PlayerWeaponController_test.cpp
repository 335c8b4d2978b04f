#include "game/weapons/PlayerWeaponController.h"

#include "engine/core/Bytes.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/battle/BattleEvents.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/PlayerStateController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/rendering/ISubResolutionRendering.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/IRecoilController.h"
#include "game/weapons/PlayerWeaponFactory.h"
#include "game/weapons/guns/TracerController.h"
#include "game/weapons/guns/WeaponController.h"
#include "game/weapons/hands/MeleeWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct PlayerWeapons : testing::Test {
  PlayerWeapons() : mine(*battle.me->PlayerWeaponController()) {
    mine.MainWeaponSelected += [this](IWeaponController& weapon) { story += weapon.Preset().presetId + " "; };
  }
  std::string Held() const {
    return mine.CurrentWeapon()->Object().IsActive() ? mine.CurrentWeapon()->Preset().presetId : "";
  }
  void Fire(bool isPress) { battle.input.eFireChangeState.Raise(false, isPress); }
  void Kill(TestPlayer& player) {
    player.isDead = true;
    player.LocalPlayerStartDying.Raise({});
  }
  void Revive(TestPlayer& player) {
    player.isDead = false;
    player.LocalPlayerRespawned.Raise(player);
  }

  static constexpr const char *Rifle = TestEquipment::Rifle, *Sniper = TestEquipment::Sniper;
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "PhotonTransformViewCustom": {})"};
  IPlayerWeaponController& mine;
  std::string story;
};

TEST_F(PlayerWeapons, AreDrawnOneAtATime) {
  EXPECT_EQ(Held(), Rifle);
  battle.input.ToggleWeapon.Raise();
  Fire(true);
  battle.scene.Frames(5);
  EXPECT_TRUE(battle.opponent->hits.empty()) << "there is nothing to fire with";
  battle.scene.Run(1);
  EXPECT_EQ(Held(), Sniper);
  EXPECT_FALSE(mine.MainWeapons()[0]->Object().IsActive());
  battle.input.ToggleWeapon.Raise();
  battle.input.ToggleWeapon.Raise();  // the last wish counts: the same gun again
  battle.scene.Run(2);
  EXPECT_EQ(story, std::string(Sniper) + " " + Sniper + " ");
  battle.input.ToggleWeapon.Raise();
  Fire(false), Fire(true);
  battle.scene.Run(2);
  EXPECT_GT(battle.opponent->hits.size(), 2u) << "the button was held until the rifle was there";
}

TEST_F(PlayerWeapons, LoadUnnoticedWhileAnotherIsInHands) {
  const IWeaponController& rifle = *mine.MainWeapons()[0];
  const ServerWeaponContainer& numbers = rifle.EquippedWeaponData().ServerContainer;
  EXPECT_EQ(rifle.CurrentClipAmmo() + rifle.CurrentAmmo(), numbers.MaxAmmo());
  Fire(true);
  battle.scene.Run(0.5);
  Fire(false);
  battle.input.ToggleWeapon.Raise();
  battle.scene.Run(1.5);
  std::string told;
  mine.MainWeaponAmmoChanged += [&](IWeaponController& weapon) { told += weapon.Preset().presetId; };
  EXPECT_LT(rifle.CurrentClipAmmo(), numbers.Clip());
  EXPECT_TRUE(battle.scene.RunUntil([&] { return rifle.CurrentClipAmmo() == numbers.Clip(); }));
  EXPECT_EQ(told, "") << "one's eyes are on the rounds of the other";
}

TEST_F(PlayerWeapons, FireAsLongAsTheButtonIsHeld) {
  Fire(true);
  battle.scene.Run(0.5);
  const std::size_t hits = battle.opponent->hits.size();
  EXPECT_GT(hits, 2u);
  battle.me->isStunned = true;
  battle.scene.Run(0.5);
  EXPECT_EQ(battle.opponent->hits.size(), hits) << "not while one is stunned";
  battle.me->isStunned = false;
  Fire(false);
  battle.scene.Run(0.5);
  EXPECT_EQ(battle.opponent->hits.size(), hits);
  EXPECT_GT(mine.TotalSpread(), 0);
  battle.mode.hasEnded = true;
  Fire(true);
  battle.scene.Run(0.5);
  EXPECT_EQ(battle.opponent->hits.size(), hits) << "nor once the battle is over";
}

TEST_F(PlayerWeapons, MeetPeopleWhereTheLastPictureShowedThem) {
  const SceneObject& victim = battle.opponent->Object();
  for (const Ref<TestPlayer>& place : {battle.opponent, battle.opponent, battle.mate}) {  // the victim runs to my mate
    ByteWriter state;
    place->Object().Find<PhotonTransformViewCustom>()->WriteState(state);
    ByteReader told(state.Written());
    victim.Find<PhotonTransformViewCustom>()->ReadState(told);
  }
  Vec3 shown{0};
  int shots = 0;
  mine.MainWeaponShot += [&](IWeaponController&) {
    EXPECT_EQ(victim.Position(), shown);
    ++shots;
  };
  Fire(true);
  for (int frame = 0; frame < 30; ++frame) {
    shown = victim.Position();
    battle.scene.Frames();
    EXPECT_NE(victim.Position(), shown);
  }
  EXPECT_GT(shots, 2);
}

TEST_F(PlayerWeapons, StrayWithinTheCrosshair) {
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("Level");
  wall.SetPosition({0, 0, 8});
  wall.Add<BoxCollider>().size = {20, 20, 1};
  const SceneObject& eye = *battle.me->CameraInfo()->cameraTransform;
  float farthest = 0;  // degrees between a hit and where the player looks
  mine.GettedShootInfo += [&](const ShootInfo& hit) {
    const float off = Angle(eye.Forward(), hit.position - eye.Position());
    EXPECT_LT(off, mine.TotalSpread() + 0.2f);
    farthest = std::max(farthest, off);
  };
  battle.scene.Run(0.5);
  const float rested = mine.TotalSpread();
  Fire(true);
  battle.scene.Run(1);
  Fire(false);
  EXPECT_GT(farthest, 0.15f);
  battle.input.eAim.Raise();
  battle.scene.Run(1);
  EXPECT_LT(mine.TotalSpread(), rested) << "less through the sight";
}

TEST_F(PlayerWeapons, FireByThemselvesWhileAFingerLooksAtAnEnemy) {
  SettingValue<bool>& isWished = TheGame::ioc().getClass<IClientSettings>()->Controls().AutoShoot;
  isWished.SetValue(false);
  battle.input.looks = true;
  battle.scene.Run(0.5);
  EXPECT_TRUE(battle.opponent->hits.empty()) << "who doesn't wish it fires himself";
  isWished.SetValue(true);
  battle.input.looks = false;
  battle.scene.Run(0.5);
  EXPECT_TRUE(battle.opponent->hits.empty()) << "nobody touches anything";
  battle.input.looks = battle.opponent->isInvisible = true;
  battle.scene.Run(0.5);
  EXPECT_TRUE(battle.opponent->hits.empty()) << "nor sees anybody";
  battle.opponent->isInvisible = false;
  battle.scene.Run(0.5);
  EXPECT_GT(battle.opponent->hits.size(), 1u);
  battle.opponent->Object().SetPosition({5, 0.9f, 10});
  const auto rests = [this] {
    battle.scene.Run(0.5);
    const std::size_t hits = battle.opponent->hits.size();
    battle.scene.Run(0.5);
    return battle.opponent->hits.size() == hits;
  };
  EXPECT_TRUE(rests());
  battle.opponent->Object().SetPosition({0, 0.9f, 10});
  EXPECT_FALSE(rests());
  battle.input.looks = false;
  EXPECT_TRUE(rests()) << "the finger has lifted";
  mine.CurrentWeapon()->ResetAmmo();
  battle.opponent->hits.clear();
  battle.input.looks = battle.input.isOverButton = true;
  battle.scene.Run(0.45);
  EXPECT_TRUE(battle.opponent->hits.empty()) << "nobody fires by pressing another button";
  battle.scene.Run(0.6);
  EXPECT_FALSE(battle.opponent->hits.empty()) << "unless that finger goes on looking";
}

TEST_F(PlayerWeapons, NoLongerSlowDownWhoeverTurnsFromFingersToKeys) {
  const float usual = mine.CurrentWeapon()->MoveSpeedModifier();
  battle.input.looks = true;
  battle.scene.Run(0.5);
  EXPECT_LT(mine.CurrentWeapon()->MoveSpeedModifier(), usual) << "while the gun fires by itself";
  battle.input.looks = false;
  battle.input.isByKeys = true;
  battle.scene.Run(2);
  EXPECT_EQ(mine.CurrentWeapon()->MoveSpeedModifier(), usual);
}

TEST_F(PlayerWeapons, RestUntilTheBattleBegins) {
  auto& controls = TheGame::ioc().getClass<IClientSettings>()->Controls();
  controls.AutoShoot.SetValue(true);
  controls.AutoKnife.SetValue(true);
  battle.mode.hasStarted = false;
  battle.input.looks = true;
  battle.opponent->Object().SetPosition({0, 0.9f, 1.5f});
  battle.scene.Run(1);
  EXPECT_TRUE(battle.opponent->hits.empty());
  battle.mode.hasStarted = true;
  battle.scene.Frames(2);
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::Melee);
}

TEST_F(PlayerWeapons, AreAimedAsLongAsOneWishes) {
  battle.input.eAim.Raise();
  battle.scene.Run(0.5);
  EXPECT_TRUE(mine.CurrentWeapon()->IsActiveAim());
  battle.input.eAimEnd.Raise();
  battle.scene.Run(0.5);
  EXPECT_FALSE(mine.CurrentWeapon()->IsActiveAim());

  for (const bool holds : {false, true}) {
    battle.input.eAim.Raise();
    battle.scene.Run(0.5);
    mine.CurrentWeapon()->TryChangeAmmo(-5);
    battle.input.eReloading.Raise();
    battle.scene.Run(0.5);
    if (holds) battle.input.eAim.Raise();
    EXPECT_FALSE(mine.CurrentWeapon()->IsActiveAim()) << "not while one loads";
    if (!holds) battle.input.eAimEnd.Raise();
    battle.scene.Run(4);
    EXPECT_EQ(mine.CurrentWeapon()->IsActiveAim(), holds) << "and again afterwards";
  }
}

TEST(GunsAtADesk, AreAimedOnceTheHandsAreFreeIfTheMouseButtonIsHeld) {
  TestBattle battle{R"("PlayerAbilityController": {}, "PlayerWeaponController": {}, "PlayerStateController": {})"};
  const IPlayerWeaponController& mine = *battle.me->PlayerWeaponController();
  IActiveAbilityController& grenade = *battle.me->PlayerAbilityController()->ActiveAbility();
  const auto hold = [&](bool isDown) {
    battle.input.holdsAim = isDown;
    (isDown ? battle.input.eAim : battle.input.eAimEnd).Raise();
  };
  const auto isAiming = [&] { return mine.CurrentWeapon()->IsActiveAim(); };
  battle.opponent->Object().SetPosition({0, 0.9f, 1.5f});  // within reach of the knife
  const struct {
    const char* busy;
    std::function<void()> begins, ends = [] {};
  } cases[] = {{"a reload", [&] { mine.CurrentWeapon()->TryChangeAmmo(-5), battle.input.eReloading.Raise(); }},
               {"a change", [&] { battle.input.ToggleWeapon.Raise(); }},
               {"a stab", [&] { battle.input.eMeleeAttack.Raise(); }},
               {"a throw", [&] { grenade.AbilityStarted.Raise(); }, [&] { grenade.AbilityFinished.Raise(); }},
               {"a death", [&] { battle.me->LocalPlayerStartDying.Raise({}); },
                [&] { battle.me->LocalPlayerRespawned.Raise(*battle.me); }}};
  for (const auto& [busy, begins, ends] : cases) {
    for (const bool isHeldBefore : {true, false}) {
      if (isHeldBefore) hold(true);
      battle.scene.Run(1);
      EXPECT_EQ(isAiming(), isHeldBefore) << "before " << busy;
      begins();
      battle.scene.Run(0.1);
      if (!isHeldBefore) hold(true);
      battle.scene.Run(0.1);
      EXPECT_FALSE(isAiming()) << "during " << busy;
      ends();
      EXPECT_TRUE(battle.scene.RunUntil(isAiming, 6)) << "after " << busy;
      hold(false);
      battle.scene.Run(1);
      EXPECT_FALSE(isAiming()) << "no longer than one wishes";
    }
  }
}

TEST_F(PlayerWeapons, GlowOnlyWhileOneCantBeHurt) {
  const Renderer& gun = *mine.CurrentWeapon()->Object().FindChild("Model")->Find<Renderer>();
  const auto glow = [&] { return gun.DrawnMaterials().front()->Get<Vec4>("_EdgeColorNear"); };
  const Vec4 usual = glow();
  mine.ChangeNoDamageState(true, {1, 0, 0, 1});
  EXPECT_NE(glow(), usual);
  mine.ChangeNoDamageState(false, {});
  EXPECT_EQ(glow(), usual);
}

TEST_F(PlayerWeapons, SlowOneDownOnlyWhileTheyAreAimedOrFired) {
  IWeaponController& gun = *mine.CurrentWeapon();
  const float free = gun.MoveSpeedModifier();
  gun.ChangeStateAim(/*aim=*/true, /*force=*/true);
  EXPECT_LT(gun.MoveSpeedModifier(), free);
  gun.ChangeStateAim(false, true);
  gun.IsPressFire(true);
  EXPECT_LT(gun.MoveSpeedModifier(), free);
  gun.IsPressFire(false);
  EXPECT_EQ(gun.MoveSpeedModifier(), free);
  battle.input.looks = true;
  EXPECT_TRUE(battle.scene.RunUntil([&] { return !battle.opponent->hits.empty(); }, 1));
  EXPECT_LT(gun.MoveSpeedModifier(), free) << "also while it fires by itself";
  EXPECT_LT(mine.MainWeapons()[1]->MoveSpeedModifier(), free) << "and a heavier one always";
}

TEST_F(PlayerWeapons, KickTheViewUpUntilItComesBack) {
  const auto recoil = battle.me->Object().FindInChildren<IRecoilController>();
  const SceneObject& view = *battle.me->CameraInfo()->cameraTransform;
  const RecoilSettings& numbers = mine.CurrentWeapon()->EquippedWeaponData().ServerContainer.RecoilData();
  const auto highest = [&](int frames) {
    float most = 0;
    for (int i = 0; i < frames; ++i) {
      battle.scene.Frames();
      recoil->UpdateRecoil();
      most = std::max(most, glm::degrees(std::asin(view.Forward().y)));
    }
    return most;
  };
  Fire(true);
  const float most = highest(180);
  EXPECT_GT(most, 4 * numbers.MaxAngleStep.y);
  EXPECT_LE(most, numbers.MaxAngle.y + 0.01f);
  Fire(false);
  highest(3);
  EXPECT_EQ(recoil->CurrentSens(), numbers.Sens) << "one can pull against it";
  highest(130);
  EXPECT_EQ(recoil->CurrentSens(), Vec2(1));
  EXPECT_NEAR(view.Forward().y, 0, 0.001f);
  mine.CurrentWeapon()->ResetAmmo();
  mine.CurrentWeapon()->ChangeStateAim(/*aim=*/true, /*force=*/true);
  Fire(true);
  EXPECT_LT(highest(180), 0.8f * most) << "less through the sight";
}

TEST_F(PlayerWeapons, KickAndStrayAlikeWhateverTheFrameRate) {
  const auto recoil = battle.me->Object().FindInChildren<IRecoilController>();
  const SceneObject& view = *battle.me->CameraInfo()->cameraTransform;
  Vec2 sum{0};  // of all shots, in degrees; x: how far up the player looks, y: the spread
  int shots = 0;
  mine.MainWeaponShot += [&](IWeaponController&) {
    sum += Vec2(glm::degrees(std::asin(view.Forward().y)), mine.TotalSpread());
    ++shots;
  };
  std::vector<Vec2> averages;
  for (const int rate : {60, 30, 144}) {
    const auto run = [&](double seconds) {
      for (int frame = 0; frame < seconds * rate; ++frame) {
        Engine::Current().Step(1.0 / rate);
        recoil->UpdateRecoil();
      }
    };
    sum = {};
    shots = 0;
    for (int burst = 0; burst < 20; ++burst) {
      mine.CurrentWeapon()->ResetAmmo();
      Fire(true), run(0.95);
      Fire(false), run(3);
    }
    averages.push_back(sum / static_cast<float>(shots));
    EXPECT_NEAR(averages.back().x / averages[0].x, 1, 0.06f) << rate;
    EXPECT_NEAR(averages.back().y / averages[0].y, 1, 0.03f) << rate;
  }
}

TEST_F(PlayerWeapons, TellWhoIsUnderTheCrosshair) {
  const auto look = [this](float down) {  // degrees
    battle.me->CameraInfo()->cameraTransform->SetRotation(FromEuler({down, 0, 0}));
    battle.scene.Frames(2);
  };
  look(30);
  std::string focus;
  Broadcaster::On<SetPlayerInFocus>() +=
      {&battle.hub, [&](const SetPlayerInFocus& change) { focus += change.enemy ? "on " : "off "; }};
  look(0);
  EXPECT_NEAR(mine.Dist(), 10, 0.5f);
  EXPECT_TRUE(mine.IsAimOnEnemy());
  battle.opponent->Object().SetPosition({5, 0.9f, 10});
  battle.scene.Frames(3);
  EXPECT_EQ(mine.Dist(), 0);
  EXPECT_TRUE(mine.IsAimOnEnemy()) << "over the sky it goes on";
  look(30);
  EXPECT_FALSE(mine.IsAimOnEnemy());
  EXPECT_EQ(focus, "on off ");
  battle.opponent->Object().SetPosition({0, 0.9f, 10});
  look(0);
  mine.FocusPlayerChagned +=
      {&battle.hub, [&](const IGamePlayerController& player) { focus += player.NickName() + " "; }};
  battle.opponent->Object().SetPosition({5, 0.9f, 10});
  battle.mate->Object().SetPosition({0, 0.9f, 10});
  battle.scene.Frames(3);
  EXPECT_EQ(focus, "on off on Bob ") << "straight from one to another";
  Kill(*battle.me);
  EXPECT_EQ(focus, "on off on Bob off ") << "the dead aim at nobody";
}

TEST_F(PlayerWeapons, TheDeadChooseForTheirNextLife) {
  for (const Ref<IWeaponController>& gun : mine.MainWeapons()) gun->RestoreFormSnapshot({});  // both guns are empty
  Kill(*battle.me);
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::None);
  EXPECT_EQ(Held(), "");
  mine.TrySelectMainWeapon(1);
  battle.scene.Run(1);
  EXPECT_EQ(Held(), "");
  Revive(*battle.me);
  battle.scene.Frames();
  EXPECT_EQ(Held(), Sniper);
  for (const Ref<IWeaponController>& gun : mine.MainWeapons()) {
    const ServerWeaponContainer& numbers = gun->EquippedWeaponData().ServerContainer;
    EXPECT_EQ(gun->CurrentClipAmmo(), numbers.Clip());
    EXPECT_EQ(gun->CurrentAmmo(), numbers.MaxAmmo() - numbers.Clip());
  }
}

TEST_F(PlayerWeapons, AreTheSameWhenTheConnectionIsBack) {
  LocalPlayerSnapshot saved;
  mine.TrySelectMainWeapon(1);
  battle.scene.Run(1);
  auto& hands = dynamic_cast<PlayerWeaponController&>(mine);
  mine.CurrentWeapon()->RestoreFormSnapshot({.CurrentClipAmmo = 2, .CurrentAmmo = 7});
  hands.Save(saved);
  mine.TrySelectMainWeapon(0);
  battle.scene.Run(1);
  hands.Restore(saved);
  battle.scene.Run(1);
  EXPECT_EQ(Held(), Sniper);
  EXPECT_EQ(mine.CurrentWeapon()->CurrentClipAmmo(), 2);
  EXPECT_EQ(mine.CurrentWeapon()->CurrentAmmo(), 7);
}

TEST_F(PlayerWeapons, TheKnifeTakesTheGunsPlaceForAMoment) {
  std::string available;
  mine.MeleeAvaliableStateChanged += [&](bool isThere) { available += isThere ? "there " : "gone "; };
  battle.mate->Object().SetPosition({0, 0.9f, 1});
  battle.scene.Frames(2);
  battle.input.eMeleeAttack.Raise();
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::Main) << "nobody is near but a friend";
  battle.mate->Object().SetPosition({-4, 0.9f, 0});
  battle.opponent->Object().SetPosition({0, 0.9f, 1.5f});
  using enum PlayerStateController::PlayerState;
  for (const auto state : {Tackle, Jumping}) {
    battle.me->StateController()->SetState(state);
    battle.scene.Frames(2);
    EXPECT_EQ(available, "") << EnumName(state);
  }
  battle.me->StateController()->SetState(PlayerStateController::PlayerState::Idle);
  battle.scene.Frames(2);
  EXPECT_EQ(available, "there ") << "who has landed beside somebody can stab, too";
  battle.me->isStunned = true;
  battle.input.eMeleeAttack.Raise();
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::Main) << "the stunned do nothing";
  battle.me->isStunned = false;
  battle.opponent->isDead = true;
  battle.scene.Frames(2);
  battle.input.eMeleeAttack.Raise();
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::Main) << "nor does one stab the dead";
  battle.opponent->isDead = false;
  battle.opponent->isVisible = false;
  battle.scene.Frames(2);
  battle.input.eMeleeAttack.Raise();
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::Main) << "nor through a wall";
  battle.opponent->isVisible = true;
  battle.opponent->Object().SetPosition({0, 0.9f, -1.5f});
  battle.scene.Frames(2);
  battle.input.eMeleeAttack.Raise();
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::Main) << "nor behind one's back";
  battle.opponent->Object().SetPosition({0, 0.9f, 3});
  battle.scene.Frames(2);
  battle.input.eMeleeAttack.Raise();
  battle.scene.Run(1);
  EXPECT_TRUE(battle.opponent->hits.empty()) << "he has jumped back";
  battle.opponent->Object().SetPosition({0, 0.9f, 1.5f});
  battle.scene.Frames(2);
  available = "there ";
  Fire(true);
  battle.input.eMeleeAttack.Raise();
  EXPECT_EQ(mine.CurrentUseWeapon(), WeaponInternalType::Melee);
  EXPECT_EQ(Held(), "");
  ASSERT_EQ(battle.opponent->hits.size(), 1u);
  EXPECT_EQ(battle.opponent->hits[0].slot, WeaponSlotType::Melee);
  mine.TrySelectMainWeapon(1);  // ignored, as the knife is in use
  const auto knives = [] { return Scenes::FindAll<MeleeWeaponController>().size(); };
  const std::size_t effects = Scenes::FindAll<ParticleSystem>().size();
  battle.scene.Run(0.2);
  EXPECT_EQ(knives(), 1u);
  EXPECT_GT(Scenes::FindAll<ParticleSystem>().size(), effects) << "one sees that it has hit";
  battle.scene.Run(1.8);
  EXPECT_EQ(knives(), 0u);
  EXPECT_EQ(Held(), Rifle);
  EXPECT_GT(battle.opponent->hits.size(), 2u) << "the button is still held";
  battle.opponent->Object().SetPosition({0, 0.9f, 10});
  battle.scene.Frames(2);
  EXPECT_EQ(available, "there gone ");
}

TEST_F(PlayerWeapons, TheKnifeGoesOnByItselfUpClose) {
  TheGame::ioc().getClass<IClientSettings>()->Controls().AutoKnife.SetValue(true);
  battle.opponent->Object().SetPosition({0, 0.9f, 1.5f});
  int free = 0;
  for (int frame = 0; frame < 120; ++frame, battle.scene.Frames())
    free += mine.CurrentUseWeapon() == WeaponInternalType::Main;
  EXPECT_GE(battle.opponent->hits.size(), 3u);
  EXPECT_GT(free, 20) << "else one couldn't use one's ability, or the other gun";
}

TEST(StabsThatBeginByThemselves, LoseNoPress) {
  using enum WeaponInternalType;
  TestBattle battle{R"("PlayerAbilityController": {}, "PlayerWeaponController": {}, "PlayerStateController": {})"};
  TheGame::ioc().getClass<IClientSettings>()->Controls().AutoKnife.SetValue(true);
  battle.opponent->Object().SetPosition({0, 0.9f, 1.5f});
  const IPlayerWeaponController& mine = *battle.me->PlayerWeaponController();
  auto& grenade = dynamic_cast<ActiveAbilityController&>(*battle.me->PlayerAbilityController()->ActiveAbility());
  const auto holds = [&](WeaponInternalType what) {
    return battle.scene.RunUntil([&] { return mine.CurrentUseWeapon() == what; }, 1);
  };
  const auto press = [&](bool isHeld) {
    grenade.SetCurrentPoints(float(grenade.Preset().PointsToUse));
    battle.input.eAbility.Raise(true);
    battle.scene.Run(0.1);
    if (!isHeld) battle.input.eAbility.Raise(false);
    EXPECT_EQ(mine.CurrentUseWeapon(), Melee) << "the stab goes on";
  };

  ASSERT_TRUE(holds(Melee));
  battle.input.ToggleWeapon.Raise();
  battle.input.ToggleWeapon.Raise();
  ASSERT_TRUE(holds(Main));
  battle.scene.Frames(2);
  EXPECT_EQ(mine.CurrentWeapon()->Preset().presetId, TestEquipment::Sniper) << "also for whoever presses twice";

  for (const bool isHeld : {false, true}) {
    ASSERT_TRUE(holds(Melee));
    press(isHeld);
    EXPECT_TRUE(holds(Ability));
    EXPECT_EQ(holds(Main), !isHeld) << "one still aims";
  }
  battle.input.eAbility.Raise(false);
  ASSERT_TRUE(holds(Main) && holds(Melee));
  press(false);
  battle.me->isDead = true;  // two frames before LocalPlayerStartDying, the stab may end
  EXPECT_FALSE(holds(Ability)) << "the dead use none";
  battle.me->isDead = false;

  ASSERT_TRUE(holds(Melee));
  press(false);
  battle.me->LocalPlayerStartDying.Raise({});
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  battle.input.eMeleeAttack.Raise();
  press(false);
  EXPECT_FALSE(holds(Ability)) << "neither the last life's press counts, nor one during a stab of one's own";
}

TEST_F(PlayerWeapons, TheKnifeGoesForTheNearest) {
  battle.mate->model->Team = Team::red;
  battle.mate->Object().SetPosition({0, 0.9f, 2.3f});
  battle.opponent->Object().SetPosition({0, 0.9f, 2});
  battle.scene.Frames(2);
  battle.input.eMeleeAttack.Raise();
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
  EXPECT_TRUE(battle.mate->hits.empty());
}

TEST_F(PlayerWeapons, TellOnTheirDisplayHowFarOneLooks) {
  const auto original = TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>("Weapons/Parts/Meter");
  const SceneObject& display = SceneObject::Copy(*original, {.parent = battle.me->Object()});
  const Renderer& digits = *display.FindChild("Digits")->Find<Renderer>();
  for (const float metres : {10.0f, 40.0f}) {
    battle.opponent->Object().SetPosition({0, 0.9f, metres});
    battle.scene.Frames(3);
    EXPECT_NEAR(digits.block.Get<float>("_Value").value_or(0), metres / 100, 0.01f);
  }
}

TEST_F(PlayerWeapons, OfOthersShowWhatTheirClientsTell) {
  auto& theirs = dynamic_cast<PlayerWeaponController&>(*battle.opponent->PlayerWeaponController());
  battle.scene.Run(0.3);
  EXPECT_EQ(theirs.CurrentWeapon()->Preset().presetId, Rifle);
  EXPECT_TRUE(theirs.CurrentWeapon()->Object().IsActive());

  battle.room.other.Call(theirs.PlayerController()->View()->netId, To::Others, "ReloadRPC");
  battle.scene.Run(0.5);
  EXPECT_TRUE(theirs.CurrentWeapon()->IsReloading());
  battle.scene.Run(theirs.CurrentWeapon()->CurrentRechargeRate());
  EXPECT_FALSE(theirs.CurrentWeapon()->IsReloading());

  const auto tell = [&](std::uint8_t slot, WeaponInternalType inUse) {
    ByteWriter writer;
    writer.Put(true);
    writer.Put(slot);
    writer.Put(inUse);
    ByteReader reader(writer.Written());
    theirs.ReadState(reader);
  };
  tell(7, WeaponInternalType::Main);  // a slot that doesn't exist
  EXPECT_TRUE(theirs.CurrentWeapon()->Object().IsActive());
  tell(255, WeaponInternalType::None);
  EXPECT_FALSE(theirs.CurrentWeapon()->Object().IsActive());

  std::vector<ShootInfo> shots;
  IPlayerWeaponController::RemotePlayerShot() += {&battle.hub, [&](const ShootInfo& info) { shots.push_back(info); }};
  battle.room.other.Call(theirs.PlayerController()->View()->netId, To::Others, "OnShowTracer",
                         {0.0f, 0.0f, 0.0f, 0.0f, 1.0f, 0.0f, std::uint8_t{1}, true, battle.me->View()->netId});
  battle.scene.Frames(8);
  ASSERT_EQ(shots.size(), 1u);
  const Ref<TracerController> streak = Scenes::Find<TracerController>();
  ASSERT_TRUE(streak);
  const Vec3 head = streak->Object().Find<LineRenderer>()->points.back();
  EXPECT_LT(glm::distance(head, shots[0].position), 1) << "it flies towards me";
  EXPECT_TRUE(shots[0].isEnemy);
  EXPECT_EQ(shots[0].direction, Vec3(0, 1, 0)) << "its mark lies flat on what it hit";
  EXPECT_NEAR(shots[0].position.y, battle.me->CameraInfo()->cameraTransform->Position().y - 0.1f, 0.01f);

  battle.room.other.Call(theirs.PlayerController()->View()->netId, To::Others, "OnShowTracerPlayer",
                         {false, battle.me->View()->netId});
  battle.scene.Frames(8);
  ASSERT_EQ(shots.size(), 2u);
  EXPECT_EQ(shots[1].decalType, WeaponDecalType::Enemy);
  EXPECT_NEAR(shots[1].position.y, battle.me->CameraInfo()->cameraTransform->Position().y - 0.4f, 0.01f);
}

TEST(Scopes, SlowDownAndBendOnesViewNoLongerThanOneLooksThroughThem) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "PlayerCameraController": {})"};
  battle.input.ToggleWeapon.Raise();  // takes the sniper's rifle
  battle.scene.Run(1.5);
  const CameraInfoModel& rig = *battle.me->CameraInfo();
  const auto turn = [&] {  // returns how far the same movement of the mouse turns the view
    const float before = ToEuler(rig.cameraHolder->Rotation()).y;
    battle.input.look = {0, 1.5f, 0};
    battle.scene.Run(0.5);
    battle.input.look = Vec3(0);
    battle.scene.Run(0.5);
    return DeltaAngle(before, ToEuler(rig.cameraHolder->Rotation()).y);
  };
  const Material& picture = *SubResolutionContainer::Instance()->blitMaterial;
  rig.cameraTransform->Find<ISubResolutionRendering>()->SetVignetting(0.1f);  // else nothing updates `picture`
  const float usual = turn();
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"lowers it", [&] { battle.input.eAimEnd.Raise(); }},
      {"dies",
       [&] {
         battle.me->LocalPlayerStartDying.Raise({});
         battle.me->LocalPlayerRespawned.Raise(*battle.me);
       }},
      {"takes the other gun", [&] { battle.input.ToggleWeapon.Raise(); }}};
  for (const auto& [what, happens] : ends) {
    battle.input.eAim.Raise();
    battle.scene.Run(0.5);
    EXPECT_LT(turn(), 0.5f * usual) << "before one " << what;
    EXPECT_GT(picture.Get<float>("_FishEye"), 0) << "before one " << what;
    happens();
    battle.scene.Run(1.5);
    EXPECT_NEAR(turn(), usual, 1) << "after one " << what;
    EXPECT_EQ(picture.Get<float>("_FishEye"), 0) << "after one " << what;
  }
}

TEST(EmptyGuns, ArePutAwayForASniperRifleOnlyIfOneWishes) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "TargetFinderController": {})"};
  const IPlayerWeaponController& mine = *battle.me->PlayerWeaponController();
  for (const bool isUnwished : {true, false}) {
    TheGame::ioc().getClass<IClientSettings>()->Controls().DoNotAutoChangeToSniper.SetValue(isUnwished);
    mine.CurrentWeapon()->RestoreFormSnapshot({});
    battle.scene.Run(2);
    EXPECT_EQ(mine.CurrentWeapon()->Preset().presetId, isUnwished ? TestEquipment::Rifle : TestEquipment::Sniper);
  }
  mine.MainWeapons()[0]->ResetAmmo();
  battle.opponent->Object().SetPosition({0, 0.9f, -10});
  battle.scene.Frames(5);
  mine.CurrentWeapon()->TryChangeAmmo(-100);
  battle.scene.Run(2);
  EXPECT_EQ(mine.CurrentWeapon()->Preset().presetId, TestEquipment::Sniper) << "while nobody is there one loads";
}

TEST(Pistols, FireByThemselvesForAFingerAlsoWhileKeysWalk) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {})", "S1_Pistol"};
  battle.scene.Run(1);
  battle.input.looks = battle.input.isByKeys = true;
  battle.scene.Run(1);
  EXPECT_GT(battle.opponent->hits.size(), 1u);
}

TEST(Flames, BurnWhoeverIsTooFarAwayOnlyByKeys) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {})", "S4_Flamethrower"};
  battle.opponent->Object().SetPosition({0, 0.9f, 12});
  battle.scene.Run(1);
  const IWeaponController& gun = *battle.me->PlayerWeaponController()->CurrentWeapon();
  for (const bool isByKeys : {false, true}) {
    battle.input.isByKeys = isByKeys;
    battle.input.eFireChangeState.Raise(false, true);
    battle.scene.Run(0.5);
    battle.input.eFireChangeState.Raise(false, false);
    EXPECT_EQ(gun.CurrentClipAmmo() < gun.EquippedWeaponData().ServerContainer.Clip(), isByKeys)
        << "auto-fire, which only fingers can switch off, saves the rounds";
  }
}

TEST(Flames, OfOthersAreSeenAndHeardAsLongAsTheirTriggersAreHeld) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "AnimationSyncController": {})",
                    "S4_Flamethrower"};
  battle.scene.Run(1);
  const auto& gun = dynamic_cast<WeaponController&>(*battle.opponent->PlayerWeaponController()->CurrentWeapon());
  int sounds = 0;
  battle.opponent->Object().FindInChildren<PlayerAnimationEventsController>()->OnMakeSound +=
      {&battle.hub, [&](const std::string&) { ++sounds; }};
  for (const char* call : {"OnShowFirePushEffect", "OnHideFirePushEffect"}) {
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, call);
    battle.scene.Run(1);
    sounds = 0;
    battle.scene.Run(1);
    const bool isHeld = call == std::string("OnShowFirePushEffect");
    EXPECT_EQ(gun.Info().particlesFire->IsPlaying(), isHeld);
    EXPECT_EQ(sounds > 5, isHeld) << sounds;
  }
  battle.room.other.Call(battle.opponent->View()->netId, To::Others, "ReloadRPC");
  battle.scene.Run(gun.EquippedWeaponData().ServerContainer.RechargeRate() - 0.05f);
  battle.room.other.Call(battle.opponent->View()->netId, To::Others, "OnShowFirePushEffect");
  battle.scene.Run(1);
  EXPECT_GT(sounds, 5) << "whose reload was over a moment earlier";
  for (const char* call : {"OnHideFirePushEffect", "AnimateKnifeAttack", "OnShowFirePushEffect"}) {
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, call);
    battle.scene.Run(0.3);
  }
  battle.scene.Run(1);
  sounds = 0;
  battle.scene.Run(1);
  EXPECT_TRUE(gun.Info().particlesFire->IsPlaying()) << "lit while the knife was still seen in her hands";
  EXPECT_GT(sounds, 5);
  battle.opponent->isBot = true;
  battle.room.other.Call(battle.opponent->View()->netId, To::Others, "OnShowFirePushEffect");
  battle.scene.Run(2);
  EXPECT_FALSE(gun.Info().particlesFire->IsPlaying()) << "nobody tells when a bot stops";
}

TEST(Flames, OfOthersEndWhenTheyHeal) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "AnimationSyncController": {})",
                    "S4_Flamethrower"};
  battle.scene.Run(1);
  for (const char* call : {"OnShowFirePushEffect", "AnimateHeal", "OnHideFirePushEffect"}) {
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, call);
    battle.scene.Run(0.1);
  }
  EXPECT_TRUE(battle.opponent->CharacterInfo()->healingObject->IsActive()) << "else her next shot would end it";
  battle.scene.Run(2);
  for (const char* call : {"AnimateHeal", "OnHideFirePushEffect", "OnShowFirePushEffect"})
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, call);
  battle.scene.Run(2);
  const auto& gun = dynamic_cast<WeaponController&>(*battle.opponent->PlayerWeaponController()->CurrentWeapon());
  EXPECT_TRUE(gun.Info().particlesFire->IsPlaying()) << "whoever comes back from a pause hears all of it at once";
}

TEST(GunsOfOthers, AreInTheirHandsAgainAfterAStabAndAThrow) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "PlayerAbilityController": {},
      "AnimationSyncController": {})"};
  battle.scene.Run(1);
  const SceneObject& gun = battle.opponent->PlayerWeaponController()->CurrentWeapon()->Object();
  const auto see = [&](const char* motion) {
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, motion);
    battle.scene.Run(0.3);
  };
  for (const bool throws : {false, true}) {
    see(throws ? "AnimateGrenadeStart" : "AnimateKnifeAttack");
    EXPECT_FALSE(gun.IsActive());
    if (throws) see("AnimateGrenadeAttack");
    EXPECT_TRUE(battle.scene.RunUntil([&] { return gun.IsActive(); }, 5)) << throws;
  }
  for (const char* motion :
       {"AnimateGrenadeStart", "AnimateGrenadeAttack", "AnimateKnifeAttack", "AnimateGrenadeStart",
        "AnimateGrenadeAttack"}) {
    see(motion);
    EXPECT_FALSE(gun.IsActive()) << motion << " ends the one before";
  }
  see("AnimateHeal");
  const SceneObject& kit = *battle.opponent->CharacterInfo()->healingObject;
  EXPECT_TRUE(kit.IsActive());
  EXPECT_TRUE(battle.scene.RunUntil([&] { return !kit.IsActive() && gun.IsActive(); }, 5));
  see("AnimateHeal");
  battle.opponent->PlayerWasKilled.Raise({});
  EXPECT_FALSE(kit.IsActive()) << "the dead don't heal";
}

TEST(GunsOfOthers, WaitUntilWhatTheyHoldIsThrown) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "PlayerAbilityController": {},
      "AnimationSyncController": {})"};
  battle.scene.Run(1);
  TestPlayer& eve = *battle.opponent;
  auto& hands = dynamic_cast<PlayerWeaponController&>(*eve.PlayerWeaponController());
  const auto tell = [&](const char* what) { battle.room.other.Call(eve.View()->netId, To::Others, what); };
  const std::pair<const char*, std::function<void()>> moments[] = {
      {"held it before one came",
       [&] {
         ByteWriter state;
         state.Put(true, std::uint8_t{0}, WeaponInternalType::Ability);
         ByteReader told(state.Written());
         hands.ReadState(told);
       }},
      {"is hit", [&] { eve.AnimationSyncController()->AnimateMaxHit(), tell("AnimateGrenadeStart"); }},
      {"changes guns", [&] { tell("AnimateChangeWeaponRemote"), tell("AnimateGrenadeStart"); }},
      {"has just stabbed", [&] { tell("AnimateKnifeAttack"), tell("AnimateGrenadeStart"); }},
      {"comes back to life", [&] { eve.RemotePlayerRespawned.Raise(eve), tell("AnimateGrenadeStart"); }}};
  for (const auto& [what, happens] : moments) {
    const auto hasGun = [&] { return hands.CurrentWeapon()->Object().IsActive(); };
    happens();
    battle.scene.Run(0.1);
    EXPECT_FALSE(battle.scene.RunUntil(hasGun, 1)) << "she " << what;
    tell("AnimateGrenadeAttack");
    EXPECT_TRUE(battle.scene.RunUntil(hasGun, 5)) << "she " << what;
    battle.scene.Run(2);
  }
}

// Whoever enters the room during the opponent's throw has missed the calls that animate it. They know only the
// opponent's state, which names the weapon in use: first the ability, then the gun.
TEST(GunsOfOthers, AreInTheirHandsAlsoForWhoCameDuringAThrow) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "PlayerAbilityController": {},
      "AnimationSyncController": {})"};
  battle.scene.Run(1);
  auto& hands = dynamic_cast<PlayerWeaponController&>(*battle.opponent->PlayerWeaponController());
  for (const WeaponInternalType inUse : {WeaponInternalType::Ability, WeaponInternalType::Main}) {
    ByteWriter state;
    state.Put(true, std::uint8_t{0}, inUse);
    ByteReader told(state.Written());
    hands.ReadState(told);
    battle.scene.Run(0.5);
  }
  EXPECT_TRUE(battle.scene.RunUntil([&] { return hands.CurrentWeapon()->Object().IsActive(); }, 3));
}

TEST(KnivesOfOthers, FadeWithThem) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "AnimationSyncController": {},
      "RuntimePlayerSkinController": {"_abilitySkinsContainer": "Data/AbilitySkinsContainer"})"};
  battle.scene.Run(1);
  for (const bool isInvisible : {false, true, false}) {
    battle.opponent->InvisibilityChanged.Raise(isInvisible);
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, "AnimateKnifeAttack");
    battle.scene.Run(0.2);
    const Ref<Renderer> knife = battle.opponent->CharacterInfo()->weaponParentTPS->FindInChildren<Renderer>();
    ASSERT_TRUE(knife);
    EXPECT_EQ(knife->DrawnMaterials().front()->Get<float>("_Alpha") < 1, isInvisible);
  }
}

TEST(GunsOfOthers, StayInTheirHandsWhileTheyChangeThemUnderFire) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "AnimationSyncController": {})"};
  battle.scene.Run(1);
  const auto tell = [&](const char* what) { battle.room.other.Call(battle.opponent->View()->netId, To::Others, what); };
  tell("AnimateChangeWeaponRemote");
  int empty = 0;  // frames with empty hands
  for (int shots = 0; shots < 20; ++shots) {
    tell("OnShowFireEffect");
    for (int frame = 0; frame < 5; ++frame, battle.scene.Frames())
      empty += !battle.opponent->PlayerWeaponController()->CurrentWeapon()->Object().IsActive();
  }
  EXPECT_EQ(empty, 0);
}

TEST_F(PlayerWeapons, ArentMadeIfTheServerHasNone) {
  RemoteWeaponConfig claimed{.id = 999, .sid = Rifle};
  MainWeaponModel equipped;
  equipped.ServerContainer.ApplyConfig(claimed);
  int answers = 0;
  const auto count = [&](Ref<SceneObject> made) { answers += made ? 100 : 1; };
  PlayerWeaponFactory::CreateMainWeapon(equipped, {.parent = battle.opponent->Object()}, count);
  claimed.id = WeaponConfigs().Find(Sniper)->Id();  // the id of another gun
  equipped.ServerContainer.ApplyConfig(claimed);
  PlayerWeaponFactory::CreateMainWeapon(equipped, {.parent = battle.opponent->Object()}, count);
  battle.scene.Run(1);
  EXPECT_EQ(answers, 2);
}

TEST_F(PlayerWeapons, OfTheWholeCatalogueFitIntoBothKindsOfHands) {
  for (const ServerWeaponContainer& numbers : WeaponConfigs().All()) {
    if (numbers.Type() == "Melee") continue;
    MainWeaponModel equipped;
    equipped.ServerContainer = numbers;
    for (const Ref<TestPlayer> holder : {battle.me, battle.opponent}) {
      Ref<SceneObject> made;
      PlayerWeaponFactory::CreateMainWeapon(equipped,
                                            {.parent = holder->Object(), .isFirstPerson = holder == battle.me},
                                            [&](Ref<SceneObject> object) { made = object; });
      ASSERT_TRUE(battle.scene.RunUntil([&] { return bool(made); }, 1)) << numbers.ResourceName();
      const Ref<IWeaponController> weapon = made->Find<IWeaponController>();
      weapon->Init(*holder->PlayerWeaponController(), WeaponSlotType::MainPrimary, equipped);
      weapon->ActivateWeapon();
      battle.scene.Frames(3);
      EXPECT_EQ(weapon->CurrentClipAmmo(), numbers.Clip()) << numbers.ResourceName();
      weapon->DeactivateWeapon(true);
    }
  }
  const std::string log = battle.scene.Errors();
  EXPECT_EQ(log.find("Error"), std::string::npos) << log;
}

}  // namespace
}  // namespace game
