#include <gmock/gmock.h>

#include "game/data/texts/Locale.h"
#include "game/hud/TestHud.h"
#include "game/meta/server/ServerEvents.h"
#include "game/presentation/CameraInfoModel.h"

namespace game {
namespace {

TEST_F(HudTest, AHitPointsToWhereItCameFrom) {
  const Ref<SceneObject> eye = battle.me->CameraInfo()->cameraTransform;
  const auto signs = [] {
    auto signs = Scenes::FindNamed("_damageArrowsParent")->FindAllInChildren<Image>();
    std::erase_if(signs, [](const auto& sign) { return !IsSeen(*sign) || sign->color.a == 0; });
    return signs;
  };
  for (const Vec2 way : {Vec2(1, 0), {0.7f, 0.7f}, {0, -1}, {-0.7f, -0.7f}, {-1, 0}, {0, 1}}) {  // x: right, y: ahead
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

TEST_F(HudTest, GlowsWhileOneRecovers) {
  for (const TriggerMark mark : {TriggerMark::StartRegeneration, TriggerMark::StopRegeneration}) {
    BaseGameObject::Trigger(mark);
    battle.scene.Run(1);
    EXPECT_EQ(IsSeen("effects/healing"), mark == TriggerMark::StartRegeneration);
  }
}

TEST_F(HudTest, FlashesAsTheArmourBreaks) {
  for (const TriggerMark mark : {TriggerMark::StopRegeneration, TriggerMark::NoArmor}) BaseGameObject::Trigger(mark);
  battle.scene.Run(0.1);
  EXPECT_GT(Scenes::FindNamed("glass")->Find<CanvasGroup>()->Alpha(), 0.3f);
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

}  // namespace
}  // namespace game
