/*
 * Checks a registry that hands out controllers by interface: which of several entries answers,
 * when callers who asked too early get their answer, and what a scene change does to those still
 * waiting. Each test builds its TestScene before it touches ControllersManager::Instance().
 */
#include "game/foundation/ControllersManager.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

struct ICamera {
  virtual ~ICamera() = default;
};
// Tracked and ICamera are unrelated bases: the object is entered as the one and looked up as the
// other.
struct Camera : Tracked, ICamera {};

TEST(ControllersManager, FindsTheFirstThatFits) {
  TestScene scene;
  ControllersManager& registry = ControllersManager::Instance();
  Camera first, second;
  registry.AddController(first);
  registry.AddController(second);
  registry.AddController(first);
  EXPECT_EQ(registry.GetController<ICamera>(), Ref<ICamera>(first));
  // Takes out one entry, the earliest: of first, second, first there remain second, first.
  registry.RemoveController(first);
  EXPECT_EQ(registry.GetController<ICamera>(), Ref<ICamera>(second));
  registry.RemoveController(second);
  EXPECT_EQ(registry.GetController<ICamera>(), Ref<ICamera>(first)) << "it had entered twice";
}

TEST(ControllersManager, WhoWaitsIsCalledOnce) {
  TestScene scene;
  ControllersManager& registry = ControllersManager::Instance();
  std::string story;
  registry.GetControllerOrWait<ICamera>([&](Ref<ICamera>) { story += "a"; });
  registry.GetControllerOrWait<ICamera>([&](Ref<ICamera>) { story += "b"; });
  Tracked other;
  // Does not fit ICamera, so both callers go on waiting.
  registry.AddController(other);
  EXPECT_EQ(story, "");
  Camera first, second;
  registry.AddController(first);
  registry.AddController(second);
  EXPECT_EQ(story, "ab");
  registry.GetControllerOrWait<ICamera>([&](Ref<ICamera>) { story += "c"; });
  EXPECT_EQ(story, "abc") << "at once";
}

TEST(ControllersManager, AnUnloadedSceneTakesItsWaitersAlong) {
  TestScene scene;
  ControllersManager::Init();
  bool isFound = false;
  ControllersManager::Instance().GetControllerOrWait<ICamera>([&](Ref<ICamera>) { isFound = true; });
  TestScene::Put("Scenes/Next.scene", "[]");
  Scenes::Load("Next");
  scene.Frames();
  Camera late;
  // Asks Instance() again rather than keeping a reference across the load, so the late camera
  // reaches the registry that serves now.
  ControllersManager::Instance().AddController(late);
  EXPECT_FALSE(isFound);
}

}  // namespace
}  // namespace game
