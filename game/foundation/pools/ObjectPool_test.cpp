#include "game/foundation/pools/ObjectPool.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"

namespace game {
namespace {

struct ObjectPoolTest : testing::Test {
  TestScene scene;
  Ref<SceneObject> smoke;

  ObjectPoolTest() {
    TestScene::Put("Effects/Smoke.prefab", R"({"name": "Smoke", "scale": [2, 2, 2]})");
    smoke = Resources::Load<SceneObject>("Effects/Smoke");
  }
  Ref<SceneObject> Spawn(SpawnSettings settings = {}) { return ObjectPool::Spawn(*smoke, settings); }
};

TEST_F(ObjectPoolTest, TheOneFreeForLongestComesBack) {
  scene.Add<ObjectPool>();
  ObjectPool::CreatePool(*smoke, 0);
  const Ref<SceneObject> a = Spawn(), b = Spawn();
  EXPECT_NE(a, b);
  EXPECT_EQ(a->Position(), Vec3(5000));
  EXPECT_EQ(ObjectPool::GetSpawned(*smoke), (std::vector{a, b}));
  ObjectPool::Recycle(*a);
  ObjectPool::Recycle(*a);
  ObjectPool::Recycle(*b);
  EXPECT_FALSE(a->IsActive());
  EXPECT_FALSE(ObjectPool::IsSpawned(*a));
  EXPECT_EQ(Spawn(), a);
  EXPECT_EQ(Spawn(), b) << "the second Recycle changed nothing";
}

TEST_F(ObjectPoolTest, KnowsWhatIsFreeAndWhatIsInUse) {
  TestScene::Put("Effects/Spark.prefab", R"({"name": "Spark"})");
  const Ref<SceneObject> spark = Resources::Load<SceneObject>("Effects/Spark");
  scene.Add<ObjectPool>();
  ObjectPool::CreatePool(*smoke, 3);
  ObjectPool::CreatePool(*spark, 2);
  const Ref<SceneObject> next = ObjectPool::GetPooled(*smoke).at(0);
  EXPECT_EQ(Spawn(), next);
  ObjectPool::Spawn(*spark);
  EXPECT_EQ(ObjectPool::CountSpawned(*smoke), 1);
  EXPECT_EQ(ObjectPool::CountPooled(*smoke), 2);
  EXPECT_EQ(ObjectPool::CountAllPooled(), 3);
  ObjectPool::RecycleAll(*smoke);
  EXPECT_EQ(ObjectPool::CountAllPooled(), 4);
  ObjectPool::RecycleAll();
  EXPECT_EQ(ObjectPool::CountAllPooled(), 5);
}

TEST_F(ObjectPoolTest, ACopyIsPlacedBelowItsParentInItsOwnSize) {
  scene.Add<ObjectPool>();
  ObjectPool::CreatePool(*smoke, 1);
  SceneObject& parent = SceneObject::Create("Barrel");
  parent.SetPosition({10, 0, 0});
  for (const Quat& turn : {Quat(1, 0, 0, 0), Quat(0, 1, 0, 0), Quat(0, 0, 1, 0)}) {
    parent.SetLocalScale(Vec3(4));
    const Ref<SceneObject> copy = Spawn({.parent = parent, .position = {1, 0, 0}, .rotation = turn});
    EXPECT_EQ(copy->name, "Smoke");
    EXPECT_EQ(copy->Position(), Vec3(14, 0, 0));
    EXPECT_EQ(copy->Scale(), Vec3(2));
    EXPECT_EQ(copy->LocalRotation(), turn);
    parent.SetLocalScale(Vec3(8));
    copy->name = "mine";
    ObjectPool::Recycle(*copy);
  }
}

TEST_F(ObjectPoolTest, ALateRecycleLeavesTheNextUserAlone) {
  scene.Add<ObjectPool>();
  ObjectPool::CreatePool(*smoke, 1);
  const Ref<SceneObject> first = Spawn();
  ObjectPool::Recycle(*first, 1);
  ObjectPool::Recycle(*first);
  const Ref<SceneObject> second = Spawn();
  ASSERT_EQ(first, second);
  scene.Run(2);
  EXPECT_TRUE(ObjectPool::IsSpawned(*second));
  ObjectPool::Recycle(*second, 1);
  scene.Run(2);
  EXPECT_FALSE(ObjectPool::IsSpawned(*second));
  EXPECT_TRUE(second);
}

TEST_F(ObjectPoolTest, WhatWasDestroyedIsReplaced) {
  scene.Add<ObjectPool>();
  ObjectPool::CreatePool(*smoke, 1);
  const Ref<SceneObject> copy = Spawn();
  ObjectPool::Recycle(*copy);
  copy->Destroy();
  EXPECT_NE(Spawn(), copy);
}

TEST_F(ObjectPoolTest, WithoutAPoolCopiesEnd) {
  const Ref<SceneObject> now = Spawn(), later = Spawn();
  EXPECT_TRUE(now->IsActive());
  ObjectPool::Recycle(*now);
  ObjectPool::Recycle(*later, 1);
  scene.Frames();
  EXPECT_FALSE(now);
  EXPECT_TRUE(later);
  scene.Run(1.1);
  EXPECT_FALSE(later);
}

TEST_F(ObjectPoolTest, AScenesPoolsAreReadyWhenItOpens) {
  TestScene::Put("Scenes/Battle.scene", R"([{"name": "Pool", "components": {"ObjectPool": {
      "_startupPools": [{"Size": 3, "Prefab": "template:Effects/Smoke"}]}}}])");
  Scenes::Load("Battle");
  scene.Frames();
  EXPECT_EQ(ObjectPool::Instance()->Object().Children().size(), 3);
  EXPECT_EQ(ObjectPool::FindGameObjectBy("Smoke"), smoke);
}

}  // namespace
}  // namespace game
