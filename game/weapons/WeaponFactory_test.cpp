#include <gtest/gtest.h>

#include <memory>

#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/weapons/WeaponInstantiationManager.h"
#include "tests/TestResources.h"

namespace game {
namespace {

using enum OperationPriority;

// Packages that never deliver what has "Late" in its path.
struct OneWeapon final : TestResources {
  void FindPacked(std::string_view path, Extensions, Fits fits, std::function<void(Tracked*)> done) override {
    if (path.find("Late") == path.npos) done(LoadResource(path, fits));
  }
};

struct WeaponFactoryTest : testing::Test {
  WeaponFactoryTest() {
    static constexpr IServiceInitializer services[] = {WeaponFactoryInit,
                                                       [](IIoC& ioc) { ioc.Register<IResourceManager, OneWeapon>(); }};
    ControllersManager::Init();
    TheGame::SetServices(services);
    TestScene::Put("Weapons/Gun/Gun_TPS.prefab", R"({"name": "Gun"})");
    maker = scene.Add<WeaponInstantiationManager>("Maker");
  }
  Delegate<Ref<SceneObject>> Tell(std::string name) {
    return [this, name](Ref<SceneObject> made) { story += name + (made ? " " : "? "); };
  }

  TestScene scene;
  Ref<WeaponInstantiationManager> maker;
  std::string story;
};

TEST_F(WeaponFactoryTest, UrgentWeaponsOvertake) {
  const SceneObject& origin = *Resources::Load<SceneObject>("Weapons/Gun/Gun_TPS");
  constexpr std::pair<const char*, OperationPriority> arrivals[] = {{"L1", Low},    {"M1", Medium}, {"H1", High},
                                                                    {"M2", Medium}, {"L2", Low},    {"H2", High}};
  for (const auto& [name, priority] : arrivals) maker->InstantiateAsync(origin, priority, Tell(name));
  scene.Frames();
  EXPECT_EQ(story, "");
  scene.Frames();
  EXPECT_EQ(story, "H2 ");
  scene.Frames(10);
  EXPECT_EQ(story, "H2 H1 M2 M1 L1 L2 ");
  EXPECT_EQ(maker->Object().Children().size(), 6u);
}

TEST_F(WeaponFactoryTest, WhatNobodyWaitsForAnyMoreIsntKept) {
  const SceneObject& origin = *Resources::Load<SceneObject>("Weapons/Gun/Gun_TPS");
  for (const int frames : {0, 1}) {  // the asker goes before the weapon is made, or after
    auto asker = std::make_unique<Tracked>();
    maker->InstantiateAsync(origin, High, {asker.get(), [](Ref<SceneObject>) {}});
    scene.Frames(frames);
    asker.reset();
    scene.Frames(3);
    EXPECT_TRUE(maker->Object().Children().empty()) << frames;
  }
}

TEST_F(WeaponFactoryTest, EveryRequestIsAnswered) {
  const Ref<IWeaponFactory> factory = TheGame::ioc().getClass<IWeaponFactory>();
  factory->GetWeapon("Gun", WeaponVisionType::ThirdPerson, High, Tell("gun"));
  factory->GetWeapon("Gun", WeaponVisionType::Shop, Low, Tell("shop"));
  scene.Frames(4);
  EXPECT_EQ(story, "gun shop? ");
  factory->GetWeapon("Gun", WeaponVisionType::ThirdPerson, High, Tell("waiting"));
  maker->Clear();
  factory->GetWeapon("Late", WeaponVisionType::ThirdPerson, High, Tell("late"));
  TheGame::ioc().remove<IWeaponFactory>();
  EXPECT_EQ(story, "gun shop? waiting? late? ") << "whatever is reset meanwhile";
}

TEST_F(WeaponFactoryTest, WhatIsntThereIsToldOnce) {
  const Ref<IWeaponFactory> factory = TheGame::ioc().getClass<IWeaponFactory>();
  scene.Log();
  EXPECT_FALSE(factory->GetWeaponPreset("Bow"));
  EXPECT_NE(scene.Log(), "");
  EXPECT_FALSE(factory->GetWeaponPreset("Bow"));
  EXPECT_EQ(scene.Log(), "");
}

}  // namespace
}  // namespace game
