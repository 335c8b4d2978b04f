#include "engine/animation/Animator.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/battle/BattleEvents.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/weapons/IBotController.h"
#include "game/weapons/guns/TestGun.h"
#include "game/weapons/guns/TracerController.h"
#include "game/weapons/hands/Crosshair.h"

namespace game {
namespace {

struct Guns : GunTest {};

TEST_F(Guns, AClickHurtsInTheSameFrame) {
  Shooter& me = Hold("S1_Rifle");
  EXPECT_TRUE(me.gun->IsClickFire(LookAtBody()));
  EXPECT_TRUE(me.gun->IsClickFire(LookAtBody()) == false) << "not yet ready again";
  ASSERT_EQ(battle.opponent->hits.size(), 1u);
  EXPECT_EQ(battle.opponent->hits[0].damage, me.gun->EquippedWeaponData().ServerContainer.Damage());
  EXPECT_FALSE(battle.opponent->hits[0].isCritical);
  ASSERT_EQ(me.marks.size(), 1u);
  EXPECT_EQ(me.marks[0].decalType, WeaponDecalType::Enemy);
  EXPECT_EQ(me.gun->CurrentClipAmmo(), me.gun->EquippedWeaponData().ServerContainer.Clip() - 1);
  const std::string heard = battle.room.Heard();
  EXPECT_NE(heard.find("OnShowTracer"), std::string::npos) << heard;
  EXPECT_NE(heard.find("AddDamageRPC"), std::string::npos) << heard;
  EXPECT_TRUE(Scenes::Find<TracerController>());
  battle.scene.Run(2);
  EXPECT_FALSE(Scenes::Find<TracerController>()) << "the streak is gone";
  battle.me->isStunned = true;
  EXPECT_FALSE(me.gun->IsClickFire(LookAtBody())) << "the stunned do nothing";
  battle.me->isStunned = false;
  me.gun->TryChangeAmmo(-100);
  EXPECT_FALSE(me.gun->IsClickFire(LookAtBody())) << "nor does an empty gun";
  for (const bool areWanted : {true, false}) {
    SettingsModel::Instance().CurrentConfig().ShowWeaponSparksGraphics = areWanted;
    Broadcaster::Raise(SettingsChanged{});
    EXPECT_EQ(me.gun->Object().FindChild("Model/muzzle/Fire/Sparks")->IsSetActive(), areWanted);
  }
}

TEST_F(Guns, HeadsCountMoreAndFriendsNothing) {
  Shooter& me = Hold("S3_Sniper");
  const Ray atHead = LookAt(*battle.opponent->CharacterInfo()->headPoint);
  EXPECT_TRUE(me.gun->IsClickFire(atHead));
  EXPECT_EQ(battle.opponent->hits.at(0).damage, 2 * me.gun->EquippedWeaponData().ServerContainer.Damage());
  EXPECT_TRUE(battle.opponent->hits.at(0).isCritical);
  for (const std::string_view tag : {PlayerTags::FRIEND, PlayerTags::DEAD}) {
    battle.opponent->Object().tag = tag;
    battle.scene.Run(2);
    EXPECT_FALSE(me.gun->IsClickFire(atHead));
  }
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
  EXPECT_EQ(me.marks.size(), 1u);
}

// Casts rays from the front at each part of a body, some within its width and some just beside it.
TEST_F(Guns, HitABodyWhereOneSeesIt) {
  const CharacterInfoModel& body = *battle.opponent->CharacterInfo();
  const auto isHit = [](const SceneObject& part, float aside) {
    return Physics::Cast({part.Position() + Vec3(aside, 0, -3), {0, 0, 1}}, 4, Layers::GetLayerMasks({"Shootable"}))
        .has_value();
  };
  const struct {
    Ref<SceneObject> part;
    float within, beyond;
  } parts[] = {{body.headPoint, 0.11f, 0.22f}, {body.bodyPoint, 0.17f, 0.4f}, {body.pelvisPoint, 0.13f, 0.4f}};
  for (const auto& [part, within, beyond] : parts) {
    for (const float side : {-1.0f, 1.0f}) {
      EXPECT_TRUE(isHit(*part, side * within)) << part->name;
      EXPECT_FALSE(isHit(*part, side * beyond)) << part->name;
    }
  }
  for (const Ref<SceneObject>& bone : body.targetBones)
    if (bone->name.starts_with("Shin")) EXPECT_TRUE(isHit(*bone, 0)) << bone->name;
}

TEST_F(Guns, ADomeHasNoHead) {
  Shooter& me = Hold("S1_Rifle");
  constexpr int Theirs = 200077;
  battle.room.other.Spawn({Theirs}, false, "Abilities/Objects/Dome", {3.0f, 1000.0f, 20.0f, false});
  battle.room.Heard();
  NetObject::Find(Theirs)->Object().SetPosition(battle.opponent->Object().Position());
  EXPECT_TRUE(me.gun->IsClickFire(LookAtBody()));
  EXPECT_TRUE(battle.opponent->hits.empty());
  EXPECT_EQ(me.marks.at(0).decalType, WeaponDecalType::Enemy);
  EXPECT_NE(battle.room.Heard().find("OnShowTracer (0 1 7 "), std::string::npos) << "others see it end there";
}

TEST_F(Guns, ABlastIsOneHit) {
  Shooter& me = Hold("S2_Shotgun");
  EXPECT_TRUE(me.gun->IsClickFire(LookAtBody()));
  ASSERT_EQ(battle.opponent->hits.size(), 1u);
  const int pellet = me.gun->EquippedWeaponData().ServerContainer.Damage(), all = battle.opponent->hits[0].damage;
  EXPECT_GT(all, 5 * pellet) << "all eight count";
  EXPECT_LT(all, 8 * pellet) << "beyond the effective distance each does less";
  EXPECT_EQ(me.marks.size(), 8u);
}

// Counts shots in the first two seconds of a held trigger, without reloads.
TEST_F(Guns, FireAsFastAsTheirNumbersSayWhateverTheFrameRate) {
  for (const char* sid : {"S1_Rifle", "S2_Machinegun", "S4_Rifle"}) {
    Shooter& me = Hold(sid);
    int shots = 0;
    me.gun->Shooted += [&shots] { ++shots; };
    const ServerWeaponContainer& numbers = me.gun->EquippedWeaponData().ServerContainer;
    for (const int rate : {30, 60, 144}) {
      battle.scene.Run(1);
      me.gun->ResetAmmo();
      shots = 0;
      me.gun->IsPressFire(true);
      for (int frame = 0; frame < 2 * rate; ++frame) {
        Engine::Current().Step(1.0 / rate);
        me.gun->UpdateCycle({.ray = LookAtBody()});
      }
      me.gun->IsPressFire(false);
      EXPECT_NEAR(shots, 2 / numbers.HitSpeed(), 1) << sid << " at " << rate;
    }
    battle.scene.Run(1);
    me.gun->ResetAmmo();
    shots = 0;
    me.gun->IsPressFire(true);
    Engine::Current().Step(0.3);
    me.gun->UpdateCycle({.ray = LookAtBody()});
    EXPECT_NEAR(shots, 0.3 / numbers.HitSpeed(), 1) << sid << " in one long frame";
    me.gun->Object().DestroyNow();
    me.Destroy();
    battle.scene.Frames();
  }
}

TEST_F(Guns, FireOncePerPressIfTheyAreForSingleShots) {
  IWeaponController& gun = *Hold("S3_Sniper").gun;
  EXPECT_TRUE(gun.IsClickFire(LookAtBody()));
  gun.IsPressFire(true);
  for (int frame = 0; frame < 3 * 60; ++frame, battle.scene.Frames()) gun.UpdateCycle({.ray = LookAtBody()});
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
}

TEST_F(Guns, ADrumShowsTheShellsThatItHolds) {
  IWeaponController& gun = *Hold("S5_Shotgun").gun;
  const Ref<SceneObject> drum = gun.Object().FindChild("Model/clipPart/Drum");
  const auto shells = [&] {
    battle.scene.Run(1);
    return std::ranges::count_if(drum->Children(), [](const SceneObject* shell) { return shell->IsActive(); });
  };
  EXPECT_EQ(shells(), 8);
  EXPECT_TRUE(gun.IsClickFire(LookAtBody()));
  EXPECT_EQ(shells(), 7);
  EXPECT_FALSE(drum->Children()[0]->IsActive());
  const Vec3 next = drum->Children()[1]->Position(), above = drum->Position() + Vec3(0, 0.056f, 0);
  EXPECT_LT(glm::distance(next, above), 0.001f) << "it has turned to where the first one was";
  gun.TryChangeAmmo(-7);
  EXPECT_EQ(shells(), 0);
  gun.ResetAmmo();
  EXPECT_EQ(shells(), 8);
}

TEST_F(Guns, ADrumTurnsWithEachShotAlsoOfALargerClip) {
  moreRounds = 2;
  IWeaponController& gun = *Hold("S5_Shotgun").gun;
  const Ref<SceneObject> drum = gun.Object().FindChild("Model/clipPart/Drum");
  for (int rounds = 9; rounds >= 0; --rounds) {
    const Quat before = drum->LocalRotation();
    gun.IsClickFire(LookAtBody());
    battle.scene.Run(1);
    EXPECT_EQ(gun.CurrentClipAmmo(), rounds);
    EXPECT_TRUE(drum->LocalRotation() != before) << rounds;
    const auto seen =
        std::ranges::count_if(drum->Children(), [](const SceneObject* shell) { return shell->IsActive(); });
    EXPECT_EQ(seen, std::min(rounds, 8));
  }
}

TEST_F(Guns, ReloadTakesItsTimeAndWhatIsThere) {
  Shooter& me = Hold("S2_Shotgun");
  me.gun->RestoreFormSnapshot({.CurrentClipAmmo = 2, .CurrentAmmo = 3});
  std::string story;
  me.gun->ReloadingStarted += [&] { story += "starts "; };
  me.gun->ReloadingStoped += [&](bool aborted, bool) { story += aborted ? "aborted " : "done "; };
  me.gun->Reload();
  me.gun->Reload();
  EXPECT_NE(battle.room.Heard().find("ReloadRPC"), std::string::npos);
  EXPECT_FALSE(me.gun->IsClickFire(LookAtBody()));
  battle.scene.Run(me.gun->CurrentRechargeRate() / 2);
  EXPECT_TRUE(me.gun->IsReloading());
  EXPECT_NEAR(me.gun->ReloadingProgress(), 0.45f, 0.1f);
  battle.scene.Run(me.gun->CurrentRechargeRate() / 2);
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 5);
  EXPECT_EQ(me.gun->CurrentAmmo(), 0);
  EXPECT_EQ(story, "starts done ");
}

TEST_F(Guns, AnEmptyGunAsksForAnotherOrLoadsItself) {
  Shooter& me = Hold("S1_Pistol");
  const LazyInjection<IClientSettings> settings;
  int requests = 0;
  me.gun->ChangeWeaponRequest += [&] { ++requests; };
  me.gun->TryChangeAmmo(-100);
  settings->Controls().AutoChangeWeapon.SetValue(true);
  me.gun->UpdateCycle({});
  EXPECT_EQ(requests, 1);
  settings->Controls().AutoChangeWeapon.SetValue(false);
  me.gun->UpdateCycle({});
  EXPECT_TRUE(me.gun->IsReloading());
  settings->Controls().AutoChangeWeapon.SetValue(true);
  me.gun->DeactivateWeapon(/*force=*/true);
  me.gun->ActivateWeapon();
  me.gun->UpdateCycle({});
  EXPECT_TRUE(me.gun->IsReloading()) << "who draws an empty one wants that one";
  EXPECT_EQ(requests, 1);
}

TEST_F(Guns, FadeWithTheirOwnerAndWearTheirSkinAgain) {
  skin = "Ember";
  for (const auto& [owner, kind] : {std::pair(battle.me, "FPS"), {battle.opponent, "TPS"}, {battle.mate, "TPS"}}) {
    const Shooter& holder = Hold("S4_Rifle", *owner, kind);
    const auto shader = [&] {
      const Material& material = *holder.gun->Object().FindChild("Model")->Find<Renderer>()->DrawnMaterials().front();
      return std::pair(material.shader, material.HasKeyword(ShaderKeywords::PAINT));
    };
    const auto own = shader();
    EXPECT_TRUE(own.second);
    for (const bool isPutAway : {false, true}) {
      battle.scene.Frames();
      owner->InvisibilityChanged.Raise(true);
      EXPECT_EQ(shader() == own, owner == battle.mate) << "friends alone still see it";
      if (isPutAway) holder.gun->DeactivateWeapon(/*force=*/true);
      owner->InvisibilityChanged.Raise(false);
      if (isPutAway) holder.gun->ActivateWeapon();
      EXPECT_EQ(shader(), own) << (isPutAway ? "though it was put away meanwhile" : "in one's hands");
    }
  }
}

TEST_F(Guns, PutAwayItLoadsMoreSlowly) {
  Shooter& me = Hold("S1_Rifle");
  const float atHand = me.gun->CurrentRechargeRate();
  me.gun->TryChangeAmmo(-10);
  me.gun->Reload();
  battle.scene.Run(0.1);
  const RoutineHandle holster = me.gun->DeactivateWeapon(/*force=*/false);
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 20) << "who puts it away has to begin anew";
  EXPECT_TRUE(holster.IsRunning());
  battle.scene.RunUntil([&] { return !me.gun->Object().IsActive(); });
  me.gun->OnUpdateInBackground();
  EXPECT_FLOAT_EQ(me.gun->CurrentRechargeRate(), atHand * 2);
  battle.scene.Run(atHand * 2);
  me.gun->OnUpdateInBackground();
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 30);
}

TEST_F(Guns, DrawnAgainAtOnceItFires) {
  Shooter& me = Hold("S1_Rifle");
  me.gun->TryChangeAmmo(-10);
  me.gun->Reload();
  battle.scene.Run(0.1);
  me.gun->DeactivateWeapon(/*force=*/false);
  battle.scene.Run(0.1);
  me.gun->ActivateWeapon();
  EXPECT_TRUE(me.gun->IsClickFire(LookAtBody()));
  battle.scene.Run(me.gun->CurrentRechargeRate() + 1);
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 19) << "it doesn't load itself meanwhile";
}

TEST_F(Guns, HeavyBarrelsTurnBeforeTheyFireAndGlowAfterwards) {
  Shooter& me = Hold("S5_Heavy");
  const Ref<SceneObject> barrels = me.gun->Object().FindChild("Model/barrelPart");
  const auto cycle = [&](double seconds) {
    const Quat before = barrels->LocalRotation();
    for (int frame = 0; frame < seconds * 60; ++frame) {
      battle.scene.Frames();
      me.gun->UpdateCycle({.ray = LookAtBody()});
    }
    return barrels->LocalRotation() != before;
  };
  const auto glow = barrels->FindChild("Glow")->Find<Renderer>();
  me.gun->IsPressFire(true);
  EXPECT_TRUE(cycle(0.5));
  EXPECT_EQ(me.gun->CurrentClipAmmo(), 90);
  cycle(3);
  EXPECT_NEAR(me.gun->CurrentClipAmmo(), 90 - 2.9 / 0.07, 1);
  EXPECT_TRUE(glow->IsEnabled());
  me.gun->IsPressFire(false);
  cycle(5);
  EXPECT_FALSE(cycle(0.1) || glow->IsEnabled());
}

// A flame hurts at the same rate at all frame rates, and burns only as long as UpdateCycle is called.
TEST_F(Guns, AFlameBurnsAtItsOwnPace) {
  Shooter& me = Hold("S4_Flamethrower");
  const SceneObject& eye = battle.me->CameraInfo()->mainCamera->Object();
  battle.opponent->Object().SetPosition(eye.Position() + eye.Forward() * 4.0f - Vec3(0, 0.5f, 0));
  battle.mate->Object().SetPosition(eye.Position() + eye.Forward() * 3.0f - Vec3(0, 0.5f, 0));
  battle.room.Heard();
  const int full = me.gun->CurrentClipAmmo();
  me.gun->IsPressFire(true);
  for (const int rate : {30, 144}) {
    battle.opponent->hits.clear();
    me.gun->ResetAmmo();
    for (int frame = 0; frame < rate * 3 / 2; ++frame) {
      Engine::Current().Step(1.0 / rate);
      me.gun->UpdateCycle({});
    }
    EXPECT_NEAR(battle.opponent->hits.size(), 1.5 / me.gun->Preset().timeForDamage, 1.1) << rate;
    EXPECT_NEAR(full - me.gun->CurrentClipAmmo(), 1.5 / me.gun->Preset().timeForDamage, 1.1) << rate;
  }
  EXPECT_TRUE(battle.mate->hits.empty()) << "friends don't burn";
  const std::string burning = battle.room.Heard();
  EXPECT_NE(burning.find("OnShowFirePushEffect"), std::string::npos);
  EXPECT_NE(burning.find("OnHideFirePushEffect"), std::string::npos) << "nobody asked any more";
  EXPECT_EQ(battle.room.Heard(), "");

  battle.opponent->hits.clear();
  me.gun->ResetAmmo();
  for (int frame = 0; frame < 90; ++frame) {  // taps the trigger fifteen times a second
    battle.scene.Frames();
    if (frame % 4 < 2) me.gun->UpdateCycle({});
  }
  EXPECT_LE(battle.opponent->hits.size(), 1.5 / me.gun->Preset().timeForDamage + 1) << "taps hurt no more than a flame";
  EXPECT_NEAR(full - me.gun->CurrentClipAmmo(), battle.opponent->hits.size(), 2) << "nor for nothing";

  me.gun->ResetAmmo();
  const Vec3 inFlame = battle.opponent->Object().Position();
  for (const Vec3 place : {inFlame, inFlame + Vec3(20, 0, 0), inFlame}) {
    battle.opponent->Object().SetPosition(place);
    battle.opponent->hits.clear();
    for (int frame = 0; frame < 60; ++frame) {
      battle.scene.Frames();
      me.gun->UpdateCycle({});
    }
  }
  EXPECT_LE(battle.opponent->hits.size(), 1 / me.gun->Preset().timeForDamage + 1)
      << "what one missed isn't made up for";

  me.gun->DeactivateWeapon(true);
  me.gun->ActivateWeapon();
  me.gun->ResetAmmo();
  me.gun->IsPressFire(true);
  battle.room.Heard();
  me.gun->UpdateCycle({});
  me.gun->DeactivateWeapon(true);
  const std::string putAway = battle.room.Heard();
  EXPECT_NE(putAway.find("OnShowFirePushEffect"), std::string::npos);
  EXPECT_NE(putAway.find("OnHideFirePushEffect"), std::string::npos) << "nor do others see it burn on";
}

// The muzzle is a metre in front of the eyes: if an enemy stands close, it is inside that enemy's body.
TEST_F(Guns, AFlameAlsoBurnsWhoHasItsMuzzleInHim) {
  Shooter& me = Hold("S4_Flamethrower");
  const SceneObject& eye = battle.me->CameraInfo()->mainCamera->Object();
  const Vec3 there = eye.Position() + eye.Forward();
  SceneObject& gun = me.gun->Object();
  gun.SetPosition(gun.Position() + there - gun.FindChild("Model/muzzle")->Position());
  battle.opponent->Object().SetPosition(there - Vec3(0, 0.5f, 0));
  battle.scene.Frames(2);
  me.gun->IsPressFire(true);
  EXPECT_TRUE(me.gun->UpdateCycle({}));
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
}

TEST_F(Guns, TurnTheirBarrelsInOthersHandsToo) {
  IWeaponController& gun = *Hold("S5_Heavy", *battle.opponent, "TPS").gun;
  const Ref<SceneObject> barrels = gun.Object().FindChild("Model/barrelPart");
  ASSERT_TRUE(barrels);
  const Vec3 before = barrels->Right();
  battle.scene.Frames(5);
  EXPECT_LT(Angle(before, barrels->Right()), 1);
  gun.IsClickFire();
  battle.scene.Frames(5);
  EXPECT_GT(Angle(before, barrels->Right()), 5);
}

TEST_F(Guns, ThePistolIsThrownAtItsEnd) {
  Shooter& me = Hold("S3_Backup");
  EXPECT_FALSE(me.gun->IsClickFire(LookAtBody())) << "it is still being drawn";
  me.gun->Object().Call("Uncover");
  EXPECT_TRUE(me.gun->IsClickFire(LookAtBody()));
  me.gun->Reload();
  for (int frame = 0; frame < 60; ++frame) {
    battle.scene.Frames();
    EXPECT_FALSE(me.gun->UpdateCycle({true, true, LookAtBody(), true})) << "it is being loaded";
  }
  battle.scene.Run(1);
  me.gun->TryChangeAmmo(1 - me.gun->CurrentClipAmmo());
  battle.scene.Run(1);
  int shown = -1;
  me.gun->AmmoChnaged += [&] { shown = me.gun->CurrentClipAmmo(); };
  EXPECT_FALSE(me.gun->UpdateCycle({})) << "it hasn't hit anybody yet";
  EXPECT_EQ(shown, 0);
  EXPECT_FALSE(me.gun->UpdateCycle({}));
  me.gun->Reload();
  EXPECT_FALSE(me.gun->IsReloading()) << "or it would never leave the hand";
  battle.room.Heard();
  me.gun->Object().Call("SpawnProjectile");
  me.gun->Object().Call("SpawnProjectile");
  const std::string heard = battle.room.Heard();
  EXPECT_EQ(heard.find("Throw"), heard.rfind("Throw")) << heard;
  me.gun->UpdateCycle({});
  EXPECT_EQ(me.gun->CurrentClipAmmo(), me.gun->EquippedWeaponData().ServerContainer.Clip()) << "there is another one";
  battle.scene.Run(0.2);
  EXPECT_FALSE(me.gun->IsClickFire(LookAtBody())) << "which is being drawn";
  me.gun->Object().Call("Uncover");
  me.gun->DeactivateWeapon(/*force=*/false);
  me.gun->Object().Call("SpawnProjectile");
  EXPECT_NE(battle.room.Heard().find("Throw"), std::string::npos) << "nobody puts it away";
}

TEST_F(Guns, ThePistolFiresOnWhileAMouseButtonIsHeld) {
  battle.input.isByKeys = true;
  Shooter& me = Hold("S3_Backup");
  me.gun->Object().Call("Uncover");
  me.gun->IsPressFire(true);
  for (int frame = 0; frame < 60; ++frame) {
    me.gun->UpdateCycle({.ray = LookAtBody()});
    battle.scene.Frames();
  }
  EXPECT_GT(battle.opponent->hits.size(), 2u);
}

// Lets a bot's shots hit, hit the head and miss in turn.
struct LuckyBot : Component, IBotController {
  BotShot DrawShot() override { return draws[next++ % draws.size()]; }
  static constexpr std::array draws{BotShot::Hit, BotShot::Headshot, BotShot::Miss};
  std::size_t next = 0;
};

TEST_F(Guns, ABotHitsByChance) {
  battle.me->isBot = true;
  battle.me->data.UserId = "bot7";
  battle.me->Object().Add<LuckyBot>();
  Shooter& bot = Hold("S1_Pistol", *battle.me, "TPS");
  const int damage = bot.gun->EquippedWeaponData().ServerContainer.Damage();
  bool hasHurt = false;
  for (int shot = 0; shot < 3; ++shot) {
    const int before = bot.gun->CurrentClipAmmo();
    battle.scene.RunUntil([&] {
      hasHurt = bot.gun->UpdateCycle({true, true, LookAtBody(), true});
      return bot.gun->CurrentClipAmmo() < before;
    });
  }
  EXPECT_FALSE(hasHurt);
  ASSERT_EQ(battle.opponent->hits.size(), 2u);
  EXPECT_EQ(battle.opponent->hits[0].damage, damage);
  EXPECT_EQ(battle.opponent->hits[0].botId, "bot7");
  EXPECT_EQ(battle.opponent->hits[1].damage, damage * 3 / 2);
  EXPECT_TRUE(battle.opponent->hits[1].isCritical);
  EXPECT_NE(battle.room.Heard().find("OnShowFirePushEffect"), std::string::npos);
  bot.gun->TryChangeAmmo(-100);
  bot.gun->UpdateCycle({true, true, LookAtBody(), true});
  EXPECT_TRUE(bot.gun->IsReloading()) << "whatever its master wishes for his own guns";
}

TEST_F(Guns, LeaveMarksThatWereMadeBeforeTheFight) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Battle/Common")->FindChild("Decals"));
  Shooter& me = Hold("S1_Rifle");
  ControllersManager::Instance().AddController(me);
  const Ref<SceneObject> mark = Resources::Load<SceneObject>("Effects/Hit");
  const int ready = ObjectPool::CountPooled(*mark);
  EXPECT_GT(ready, 0);
  me.GettedShootInfo.Raise({.position = battle.me->Object().Position() + Vec3(0, 0, 2), .direction = {0, 0, -1}});
  EXPECT_EQ(ObjectPool::CountPooled(*mark), ready - 1);
  IPlayerWeaponController::RemotePlayerShot().Raise({.position = {0, 1, 2}, .direction = {0, 0, -1}});
  EXPECT_EQ(ObjectPool::CountPooled(*mark), ready - 2) << "others' shots, too";
}

TEST_F(Guns, TellWaterFromOtherGround) {
  constexpr Vec3 Above{0, 50, 0};  // where the test's own ground isn't in the way
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"), {.position = Above});
  Shooter& me = Hold("S1_Rifle");
  for (const auto& [from, ground] : {std::pair(Vec3(-4, 1, -14), WeaponDecalType::Water),
                                     {Vec3(-7, 1, -10), WeaponDecalType::Default}}) {
    battle.scene.Run(1);
    me.gun->IsClickFire({from + Above, {0, -1, 0}});
    ASSERT_FALSE(me.marks.empty());
    EXPECT_EQ(me.marks.back().decalType, ground) << from.x;
  }
}

TEST_F(Guns, AFlameIsLitByItselfForWhomItReaches) {
  Shooter& me = Hold("S4_Flamethrower");
  Crosshair crosshair(me);
  me.gun->IsPressFire(true);
  for (const float distance : {5.0f, 9.5f, 35.0f}) {
    battle.opponent->Object().SetPosition({0, 0.9f, distance});
    battle.opponent->hits.clear();
    battle.scene.Run(0.2);
    const bool isReached = distance < 10;
    EXPECT_EQ(crosshair.Look(LookAtBody(), *me.gun, /*isAutoShoot=*/true).crosshairState,
              isReached ? CrosshairState::Enemy : CrosshairState::DistanceBlock);
    me.gun->UpdateCycle({});
    EXPECT_EQ(battle.opponent->hits.size(), isReached) << distance << ": it burns whom the crosshair shows";
  }
}

struct Launcher : Guns {
  Launcher() { battle.opponent->Object().Add<CapsuleCollider>().height = 1.8f; }
  static std::ptrdiff_t Flying() {
    return std::ranges::count_if(Scenes::FindAll<NetObject>(),
                                 [](const auto& o) { return o->Object().name == "Shell"; });
  }
};

TEST_F(Launcher, HurtsUntilItsShellHasTouchedTheGround) {
  upgrade = 51;
  Shooter& me = Hold("S6_Launcher");
  std::size_t marks = 0;
  Broadcaster::On<DealDamageToSomebody>() +=
      {&battle.hub, [&](const DealDamageToSomebody& shot) { marks += shot.victim == battle.opponent; }};
  EXPECT_FALSE(me.gun->IsClickFire(LookAtBody()));
  EXPECT_TRUE(battle.opponent->hits.empty()) << "it is still on its way";
  battle.scene.Run(2);
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
  EXPECT_EQ(marks, 1u) << "the crosshair tells it";
  EXPECT_EQ(battle.opponent->hits[0].damage, me.gun->EquippedWeaponData().ServerContainer.Damage());
  EXPECT_EQ(Flying(), 1);
  for (const auto& shell : Scenes::FindAll<NetObject>())
    if (shell->Object().name == "Shell") battle.opponent->Object().SetPosition(shell->Object().Position());
  battle.scene.Run(0.5);
  EXPECT_EQ(battle.opponent->hits.size(), 1u) << "who walks into one that lies isn't hurt";
  battle.scene.Run(6);
  EXPECT_EQ(Flying(), 0);
  battle.opponent->Object().tag = PlayerTags::FRIEND;
  battle.opponent->Object().SetPosition({0, 0.9f, 10});
  battle.scene.Frames(2);
  me.gun->IsClickFire(LookAtBody());
  battle.scene.Run(1);
  EXPECT_EQ(battle.opponent->hits.size(), 1u) << "friends aren't";
  EXPECT_EQ(Flying(), 1);
  Broadcaster::Raise(BattleStarted{GameModeType::TeamDeathmatch});
  battle.scene.Frames(3);
  EXPECT_EQ(Flying(), 0) << "nothing lies about as a battle begins";
}

TEST_F(Launcher, IsStoppedByTheDomesOfOpponentsUnlessItIsFiredInside) {
  constexpr const char* Dome = "Abilities/Objects/Dome";
  constexpr int Theirs = 200077;
  const NetValues settings{3.0f, 10'000.0f, 60.0f, false};  // radius, strength, seconds, stops all shots
  const auto shoot = [&] {
    battle.opponent->hits.clear();
    battle.room.Heard();
    Shooter& me = Hold("S6_Launcher");
    me.gun->IsClickFire(LookAtBody());
    battle.scene.Run(1);
    me.gun->Object().DestroyNow();
    me.Destroy();
    return battle.room.Heard().find(std::to_string(Theirs)) != std::string::npos;
  };
  NetObject::Create(Dome, battle.me->Object().Position(), {1, 0, 0, 0}, settings);
  EXPECT_FALSE(shoot());
  EXPECT_EQ(battle.opponent->hits.size(), 1u) << "out of my own";
  battle.room.other.Spawn({Theirs}, false, Dome, settings);
  battle.room.Heard();
  NetObject::Find(Theirs)->Object().SetPosition(battle.opponent->Object().Position());
  EXPECT_TRUE(shoot()) << "it wears the dome down";
  EXPECT_TRUE(battle.opponent->hits.empty());
  battle.me->Object().SetPosition(battle.opponent->Object().Position() - Vec3(0, 0, 2));
  EXPECT_FALSE(shoot());
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
}

TEST_F(Launcher, OfAShellThatFlewBeforeOneSeesWhereItIs) {
  const auto things = Scenes::FindAll<NetObject>(Which::All);
  const auto shell = std::ranges::find(things, "Shell", [](const auto& thing) { return thing->Object().name; });
  ASSERT_NE(shell, things.end());
  const int id = (*shell)->netId;
  constexpr Actor Eve{2};
  battle.room.other.Say(Op::Owner, id, Eve);
  battle.room.Raise<PhotonEventsCode::ReserveNetworkObject>(
      {std::string("Abilities/Objects/Shell"), id, Eve, Vec3(0, 1, 9), Quat(1, 0, 0, 0), Eve});
  ByteWriter state;
  state.Put(Vec3(3, 4, 5), Vec3(1, 0, 0));
  battle.room.other.SayState(id, {state.Written()});
  battle.scene.Run(0.5);
  EXPECT_TRUE((*shell)->Object().IsActive());
  EXPECT_EQ((*shell)->Object().Position(), Vec3(3, 4, 5));

  battle.room.other.Call(id, To::Others, "Throw", {99.0f, 1.0f, 9.0f, 0.0f, 0.0f, 9.0f});
  battle.scene.Frames(2);
  EXPECT_FALSE((*shell)->Object().IsActive()) << "she isn't there";
}

TEST_F(Launcher, ThrowsNothingIntoTheWallBeforeIt) {
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("Level");
  wall.Add<BoxCollider>().size = {10, 10, 1};
  Shooter& me = Hold("S6_Launcher");
  for (const float distance : {0.0f, 0.4f, 0.7f, 1.0f}) {
    wall.SetPosition(battle.me->Object().Position() + Vec3(0, 0, distance + 0.5f));
    battle.scene.Run(2);
    me.gun->ResetAmmo();
    me.gun->IsClickFire(LookAtBody());
    battle.scene.Run(0.5);
    for (const auto& shell : Scenes::FindAll<NetObject>()) {
      if (shell->Object().name == "Shell") EXPECT_LT(shell->Object().Position().z, distance) << distance;
    }
    EXPECT_GT(Flying(), 0);
  }
}

struct OwnHands : GunTest {
  OwnHands() : GunTest(R"(, "AnimationSyncController": {})") {}
};

TEST_F(OwnHands, DrawAnotherShellAfterEachShot) {
  Shooter& me = Hold("S6_Launcher");
  const Animator& hands = *battle.me->CameraInfo()->fpvRootCameraAnimator;
  const auto areDrawing = [&] { return hands.State().nameHash == NameHash("Drawn"); };
  battle.scene.Run(1);
  me.gun->IsClickFire(LookAtBody());
  battle.scene.Run(0.45);
  EXPECT_FALSE(areDrawing());
  battle.scene.Run(0.1);
  EXPECT_TRUE(areDrawing());
}

TEST_F(OwnHands, DrawAnotherPistolAfterTheOneThatWasThrown) {
  Shooter& me = Hold("S3_Backup");
  const auto fires = [&] { return me.gun->UpdateCycle({}) || me.gun->IsClickFire(LookAtBody()); };
  EXPECT_TRUE(battle.scene.RunUntil(fires, 4));
  me.gun->TryChangeAmmo(1 - me.gun->CurrentClipAmmo());
  EXPECT_TRUE(battle.scene.RunUntil(fires, 4));
}

TEST_F(OwnHands, LowerAScopeAlsoWhenItsGunIsPutAway) {
  Shooter& me = Hold("S3_Sniper");
  for (const bool atOnce : {true, false}) {
    me.gun->ActivateWeapon();
    if (!atOnce) me.gun->DeactivateWeapon(/*force=*/false);  // putting it away takes half a second
    me.gun->ChangeStateAim(/*aim=*/true, /*force=*/false);
    battle.scene.Run(0.45);
    me.gun->ChangeStateAim(/*aim=*/false, /*force=*/false);
    if (atOnce) me.gun->DeactivateWeapon(/*force=*/true);
    EXPECT_NE(battle.room.Heard().find("AnimateAim (0)"), std::string::npos) << atOnce;
    EXPECT_FALSE(me.gun->Object().IsActive());
  }
}

TEST_F(Guns, ABotShootsThroughItsOwnSidesDomeOnly) {
  battle.me->isBot = true;
  battle.me->Object().Add<LuckyBot>();
  Shooter& bot = Hold("S1_Pistol", *battle.me, "TPS");
  const auto shoot = [&] {
    battle.scene.RunUntil([&] { return bot.gun->UpdateCycle({true, true, LookAtBody(), true}); });
    return battle.room.Heard();
  };
  constexpr const char* Dome = "Abilities/Objects/Dome";
  const NetValues settings{3.0f, 1000.0f, 20.0f, false};  // radius, strength, seconds, stops all shots
  NetObject::Create(Dome, {0, 0, 5}, {1, 0, 0, 0}, settings);
  shoot();
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
  constexpr int Theirs = 200077;
  battle.room.other.Spawn({Theirs}, false, Dome, settings);
  battle.room.Heard();
  NetObject::Find(Theirs)->Object().SetPosition({0, 0, 5});
  EXPECT_NE(shoot().find(std::to_string(Theirs)), std::string::npos);
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
}

}  // namespace
}  // namespace game
