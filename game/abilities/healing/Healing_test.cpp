#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/BuffData.h"
#include "game/foundation/tools/Format.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/PlayerEffectModel.h"
#include "game/rendering/ISubResolutionRendering.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct Healing : testing::Test {
  // Puts an aid kit in place of the ability that is in the slot.
  struct Template {
    Template() {
      TestScene::Put(std::string("Abilities/ActiveAbilities/FPS/") + TestEquipment::Ability + ".prefab",
                     R"({"components": {"PlayerHealingController": {
                          "_preset": "Abilities/ActiveAbilityPresets/AidKitAbility"}}})");
    }
  };
  ActiveAbilityController& Ability() {
    return dynamic_cast<ActiveAbilityController&>(*me.PlayerAbilityController()->ActiveAbility());
  }

  Ref<IPlayerHealingController> Kit() { return Ability().Object().Find<IPlayerHealingController>(); }

  const std::string moving = MovingPlayer();  // made before the battle, as it needs a scene of its own
  Template kit;
  TestBattle battle{moving + R"(, "PlayerAbilityController": {}, "PlayerBuffController": {},
      "PlayerWeaponController": {}, "PlayerEffectController": {}, "AnimationSyncController": {})"};
  TestPlayer& me = *battle.me;
};

TEST_F(Healing, AKitGivesAtOnceAndByAndBy) {
  me.health.hp = 100;
  int ends = 0;
  Kit()->AidKitDisabled += [&] { ++ends; };
  battle.input.eAbility.Raise(true);
  EXPECT_EQ(me.health.hp, 300);
  battle.scene.Run(1.1);
  EXPECT_EQ(me.health.hp, 400);
  EXPECT_LT(Ability().CurrentNormalizedPointsProgress(), 1);
  EXPECT_NE(battle.room.Heard().find("AnimateHeal"), std::string::npos) << "others see it";
  Ability().SetCurrentPoints(float(Ability().Preset().PointsToUse));
  battle.input.eAbility.Raise(true);
  battle.scene.Frames(2);
  EXPECT_TRUE(Ability().Available()) << "nobody spends another one while one works";
  battle.scene.Run(3);
  EXPECT_EQ(me.health.hp, 500);
  EXPECT_EQ(ends, 1);
  const std::string heard = battle.room.Heard();
  for (const EffectType sign : {EffectType::Heal, EffectType::SelfHeal})
    EXPECT_NE(heard.find(Format("StopEffectRPC ({0})", int(sign))), std::string::npos) << heard;
  EXPECT_EQ(battle.scene.Errors(), "");
}

TEST_F(Healing, IsGreenAtTheEdgesOfThePicture) {
  battle.scene.Frames(3);
  battle.input.eAbility.Raise(true);
  battle.scene.Run(0.1);
  const auto picture = me.CameraInfo()->mainCamera->Object().Find<ISubResolutionRendering>();
  EXPECT_GT(picture->VignettingColor().g, picture->VignettingColor().r);
  EXPECT_GT(picture->Vignetting(), 1) << "one notices it";
}

// Aiming narrows the lens through which the gun is seen; healing must widen it again.
TEST_F(Healing, LeavesTheGunAsLargeAsBeforeOneAimed) {
  SceneObject::Copy(*Resources::Load<SceneObject>("InitServices/GraphicsManager"));
  const auto lens = [] { return Shaders::Globals().Get<Mat4>("_CustomProjectionMatrix").value()[1][1]; };
  const auto aim = [&] {
    battle.input.eAim.Raise();
    battle.scene.Run(0.5);
  };
  aim();
  const float aimed = lens();
  battle.input.eAimEnd.Raise();
  battle.scene.Run(0.5);
  const float usual = lens();
  EXPECT_GT(aimed, 1.1f * usual);
  aim();
  Kit()->OnHealStateEntered.Raise();
  Kit()->OnHealStateExited.Raise();
  EXPECT_EQ(lens(), usual);
}

TEST_F(Healing, TakesBothHandsForAsLongAsItLasts) {
  const auto hitsAfter = [&](Event<>& change) {
    change.Raise();
    battle.opponent->hits.clear();
    battle.scene.Run(0.5);
    return battle.opponent->hits.size();
  };
  battle.input.eFireChangeState.Raise(false, true);
  EXPECT_EQ(hitsAfter(Kit()->OnHealStateEntered), 0u);
  EXPECT_GT(hitsAfter(Kit()->OnHealStateExited), 2u);
  const SceneObject& gun = me.PlayerWeaponController()->CurrentWeapon()->Object();
  for (const bool dies : {false, true}) {
    if (dies) {
      Kit()->OnHealStateEntered.Raise();
      me.LocalPlayerStartDying.Raise({});
      me.LocalPlayerRespawned.Raise(me);
      battle.scene.Run(1);
    }
    EXPECT_FALSE(me.CameraInfo()->healingObject->IsSetActive());
    EXPECT_TRUE(gun.FindChild("Model")->Find<Renderer>()->IsEnabled());
  }
}

TEST_F(Healing, LeavesNoHandForAGunThatIsLoadedMeanwhile) {
  IWeaponController& gun = *me.PlayerWeaponController()->CurrentWeapon();
  battle.scene.Run(1);
  battle.input.eAim.Raise();
  battle.scene.Run(0.5);
  ASSERT_TRUE(gun.IsActiveAim());
  gun.TryChangeAmmo(-5);
  battle.input.eReloading.Raise();
  battle.scene.Run(0.1);
  Kit()->OnHealStateEntered.Raise();
  battle.scene.RunUntil([&] { return !gun.IsReloading(); }, 4);
  battle.scene.Frames(2);
  EXPECT_FALSE(gun.IsActiveAim()) << "it would be seen before its own scope";
}

TEST_F(Healing, AHitEndsIt) {
  me.health.hp = 100;
  int ends = 0;
  Kit()->AidKitDisabled += [&] { ++ends; };
  battle.input.eAbility.Raise(true);
  for (const float damage : {0.0f, 5.0f, 5.0f}) {
    me.LocalPlayerGetsDamage.Raise({.Damage = damage});
    EXPECT_EQ(ends, damage > 0);
  }
  battle.scene.Run(4);
  EXPECT_EQ(me.health.hp, 300);
  Ability().SetCurrentPoints(float(Ability().Preset().PointsToUse));
  battle.input.eAbility.Raise(true);
  me.LocalPlayerStartDying.Raise({});
  EXPECT_EQ(ends, 2) << "so does death";
}

TEST_F(Healing, BuffsOfOnesOwnHealOnceForEverybody) {
  const BuffData buff{.TimeActive = 3.5, .TickTime = 1, .HealingTickMod = 0.1f};
  for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) {
    for (int i = 0; i < 2; ++i) {  // the second buff finds the first one running
      PhotonMessages::SendAddBuffMessage(*player->View(), To::All, BuffType::Healing, buff.Serialize());
    }
  }
  battle.room.Heard();
  battle.scene.Run(5);
  const std::string heard = battle.room.Heard();
  std::size_t heals = 0;
  for (std::size_t at = 0; (at = heard.find("ApplyHeal (100", at)) != std::string::npos; ++at) ++heals;
  EXPECT_EQ(heals, 3) << heard;
  EXPECT_NE(heard.find("StopEffectRPC"), std::string::npos);
}

}  // namespace
}  // namespace game
