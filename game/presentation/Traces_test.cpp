// What shots and explosions leave behind for a while.
#include <gmock/gmock.h>

#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "engine/render/Effects.h"
#include "engine/render/Renderer.h"
#include "game/presentation/BarrelSmokeNew_FX.h"
#include "game/presentation/VFXProvider.h"
#include "game/presentation/decals/DecalController.h"
#include "game/presentation/decals/SceneDecalController.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct Traces : testing::Test {
  Traces() {
    const Json common = Json::parse(*ReadFile("build/content/resources/Battle/Common.prefab"));
    for (const Json& part : common["children"])
      if (part["components"].contains("DecalsManager")) TestScene::Put("Marks.prefab", part.dump());
    SceneObject::Copy(*Resources::Load<SceneObject>("Marks"));
    battle.scene.Frames(2);
  }
  // Shoots at `hit`, and returns the places of all marks.
  std::vector<Vec3> MarksOf(Vec3 hit) {
    battle.me->PlayerWeaponController()->SendShootInfo({.position = hit, .direction = {0, 0, -1}});
    battle.scene.Run(0.2);
    return Marks();
  }
  static std::vector<Vec3> Marks() {
    std::vector<Vec3> places;
    for (const Ref<DecalController>& mark : Scenes::FindAll<DecalController>())
      places.push_back(mark->Object().Position());
    return places;
  }
  TestBattle battle{R"("PlayerWeaponController": {})"};
};

TEST_F(Traces, AMarkStaysOnTheWallForAWhile) {
  constexpr Vec3 Hit{0, 1, 8};
  EXPECT_THAT(MarksOf(Hit), testing::ElementsAre(Hit, Hit)) << "a flash and a hole";
  battle.scene.Run(1);
  EXPECT_THAT(Marks(), testing::ElementsAre(Hit));
  battle.scene.Run(60);
  EXPECT_TRUE(Marks().empty());
}

TEST_F(Traces, AMarkTellsWhatWasHit) {
  auto& dome = SceneObject::Create("Dome").Add<SceneDecalController>();
  dome.changeDecalType(WeaponDecalType::Stronghold);
  const auto seen = [&](WeaponDecalType what, Ref<IDecalsController> bearer = {}) {
    battle.me->PlayerWeaponController()->SendShootInfo(
        {.decalsController = bearer, .position = {0, 1, 8}, .direction = {0, 0, -1}, .decalType = what});
    battle.scene.Run(0.2);
    std::string marks;
    for (const Ref<DecalController>& mark : Scenes::FindAll<DecalController>()) {
      marks += mark->Object().name;
      mark->ForceRecycle();
    }
    return marks;
  };
  EXPECT_EQ(seen(WeaponDecalType::Enemy), "HitEnemy");
  EXPECT_EQ(seen(WeaponDecalType::EnemyCritical), "HitEnemyCritical");
  EXPECT_EQ(seen(WeaponDecalType::Water), "HitWater");
  EXPECT_EQ(seen(WeaponDecalType::Default, dome), "HitStronghold") << "whatever the gun thinks";
}

TEST_F(Traces, AMarkGoesWithWhatItSticksTo) {
  SceneObject& door = SceneObject::Create("Door");
  battle.me->PlayerWeaponController()->SendShootInfo(
      {.position = {0, 1, 8}, .direction = {0, 0, -1}, .hitTransform = door});
  battle.scene.Run(0.2);
  door.SetPosition({3, 0, 0});
  EXPECT_THAT(Marks(), testing::Contains(Vec3(3, 1, 8)));
}

TEST_F(Traces, WaterSplashesWhereAShotGoesIntoIt) {
  const Ref<SceneObject> water = SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Parts/Water"));
  auto& surface = water->Add<MeshRenderer>();
  surface.mesh = Resources::Load<Mesh>("Meshes/Screen");
  water->SetRotation(FromEuler({90, 0, 0}));
  water->SetLocalScale(Vec3(99));
  battle.scene.Frames(2);
  const auto splashes = [&](Vec3 hit) {
    const std::vector<Vec3> marks = MarksOf(hit);
    return std::ranges::any_of(marks, [](Vec3 mark) { return std::abs(mark.y) < 0.01f; });
  };
  EXPECT_FALSE(splashes({0, 1, 9}));
  EXPECT_TRUE(splashes({0, -1, 9}));
}

TEST_F(Traces, AnExplosionLiftsDirtFromTheGroundOnly) {
  for (const float height : {0.5f, 20.0f}) {
    const Ref<SceneObject> explosion = SceneObject::Copy(*Resources::Load<SceneObject>("Effects/Explosion"));
    explosion->SetPosition({0, height, 9});
    explosion->Find<VFXProvider>()->SetMinDistance(1);
    explosion->Find<VFXProvider>()->Play();
    EXPECT_EQ(explosion->FindChild("Flash/Dirt")->IsActive(), height < 1);
  }
}

TEST_F(Traces, SmokeRisesFromABarrelAndEnds) {
  const Ref<SceneObject> smoke = SceneObject::Copy(*Resources::Load<SceneObject>("Effects/BarrelSmoke"));
  smoke->Find<BarrelSmokeNew_FX>()->Simulate();
  battle.scene.Run(1.5);
  const std::vector<Vec3>& line = smoke->Find<LineRenderer>()->points;
  ASSERT_FALSE(line.empty());
  EXPECT_GT(line.back().y, line.front().y + 0.1f);
  smoke->SetPosition({9, 0, 0});  // the smoke is used for another gun now
  smoke->Find<BarrelSmokeNew_FX>()->Simulate();
  battle.scene.Run(0.8);
  ASSERT_FALSE(line.empty());
  for (const Vec3& point : line) EXPECT_NEAR(point.x, 9, 1) << "nothing leads to the first one";
  battle.scene.Run(5);
  EXPECT_FALSE(smoke && smoke->IsActive());
}

}  // namespace
}  // namespace game
