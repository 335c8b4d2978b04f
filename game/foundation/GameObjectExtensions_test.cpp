/*
 * Runs the helpers on real scene objects: copies under a parent, walks over children, materials,
 * timers and the search for loaded scenes. What is destroyed or loaded during a frame is checked
 * after scene.Frames(), because it takes effect only then. The timer test follows two clocks, and
 * its expected counts build on one another from step to step.
 */
#include "game/foundation/GameObjectExtensions.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "engine/render/Renderer.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

namespace game {
namespace {

TEST(GameObjectExtensions, ACopyStandsAtItsParentsOrigin) {
  // Inactive, moved and scaled on purpose, so that each value that InstantiateInParent has to
  // reset differs from the result.
  TestScene::Put("Cell.prefab", R"({"name": "Cell", "active": false, "position": [5, 5, 0], "scale": [3, 3, 3],
      "components": {"UiRect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [-20, -10]}}})");
  TestScene scene;
  const SceneObject& prefab = *Resources::Load<SceneObject>("Cell");
  SceneObject& parent = SceneObject::Create("Panel", scene.Add<Canvas>().Object());
  parent.Add<UiRect>();
  SceneObject& copy = GameObjectExtensions::InstantiateInParent(prefab, parent);
  EXPECT_TRUE(copy.IsActive());
  EXPECT_EQ(copy.LocalPosition(), Vec3(0));
  EXPECT_EQ(copy.LocalScale(), Vec3(1));
  const Ref<UiRect> rect = GameObjectExtensions::InstantiateInParent<UiRect>(prefab, parent, true);
  EXPECT_EQ(rect->OffsetMin(), prefab.Find<UiRect>()->OffsetMin());
  EXPECT_EQ(rect->OffsetMax(), prefab.Find<UiRect>()->OffsetMax());
}

TEST(GameObjectExtensions, ChildrenAreWalkedBackwardsSoThatTheyMayGo) {
  TestScene scene;
  SceneObject& parent = SceneObject::Create("Parent");
  for (const char* name : {"A", "B", "C"}) SceneObject::Create(name, parent);
  // The inner object is called "Parent" too, which shows that the search begins with the object
  // itself.
  SceneObject& deep = SceneObject::Create("Deep", SceneObject::Create("Parent", parent));
  EXPECT_EQ(GameObjectExtensions::FindRecursive(parent, "Deep"), Ref(deep));
  EXPECT_EQ(GameObjectExtensions::FindRecursive(parent, "Parent"), Ref(parent)) << "itself comes first";
  EXPECT_EQ(GameObjectExtensions::GetFullHierarchyName(deep, "."), "Parent.Parent.Deep");
  GameObjectExtensions::SetLayer(parent, 5);
  EXPECT_EQ(deep.layer, 5);

  std::string story;
  GameObjectExtensions::GetChildren(
      parent, [](SceneObject& child) { return child.name != "B"; },
      [&](SceneObject& child) {
        story += child.name[0];
        child.DestroyNow();
      });
  // The children are A, B, C and Parent. Backwards, without B: P, C, A. "Deep" goes with the inner
  // Parent.
  EXPECT_EQ(story, "PCA");
  EXPECT_EQ(parent.Children().size(), 1);
  GameObjectExtensions::ClearChilds(parent);
  EXPECT_EQ(parent.Children().size(), 1) << "until the frame's end";
  // Works at once, even on a child that is already due to go at the frame's end.
  GameObjectExtensions::ClearChilds(parent, /*destroyImmediate=*/true);
  EXPECT_TRUE(parent.Children().empty());

  UiRect& rect = GameObjectExtensions::EnsureComponent<UiRect>(parent);
  EXPECT_EQ(&GameObjectExtensions::EnsureComponent<UiRect>(parent), &rect);
}

TEST(GameObjectExtensions, CopiedMaterialsEndWithTheirObject) {
  TestScene scene;
  Material& shared = Material::Create("Plain");
  shared.name = "Steel";
  // The test relies on the copy bearing "(Clone)" in its name, the mark that DestroyWithMaterials
  // looks for.
  const Ref<Material> copy = CopyAsset(shared);
  MeshRenderer& renderer = scene.Add<MeshRenderer>();
  renderer.SetMaterials({shared, copy});
  const Ref<SceneObject> object = renderer.Object();
  GameObjectExtensions::DestroyWithMaterials(*object);
  scene.Frames();
  EXPECT_FALSE(object);
  EXPECT_FALSE(copy);
  // Still alive, because its name has no mark; so the test has to end it itself.
  shared.Destroy();
}

TEST(GameObjectExtensions, ATimerFollowsItsClock) {
  struct Host : Component {};
  TestScene scene;
  Host& host = scene.Add<Host>();
  int game = 0, real = 0, eager = 0;
  GameObjectExtensions::StartBehaviourTimer(host, {2, true}, [&] { ++game; });
  GameObjectExtensions::StartBehaviourTimer(host, {2, true, true}, [&] { ++real; });
  // Without a delay the timer still waits for a frame between calls: ten frames, ten calls.
  RoutineHandle endless = GameObjectExtensions::StartBehaviourTimer(host, {0, true, true}, [&] { ++eager; });
  scene.Frames(10);
  EXPECT_EQ(eager, 10) << "once a frame at most";
  GameObjectExtensions::StopBehaviourTimer(endless);
  scene.Run(7);
  // Calls at about 2, 4 and 6 seconds; the next would come at 8.
  EXPECT_EQ(game, 3);
  // Stops game time only. The real timer goes on and adds its calls at 8 and 10 seconds, which
  // makes 5.
  Clock::SetScale(0);
  scene.Run(4);
  EXPECT_EQ(game, 3);
  EXPECT_EQ(real, 5);
  // Ends the timers: otherwise the real one would be called again at about 12 and 14 seconds.
  host.Object().SetActive(false);
  scene.Run(4);
  EXPECT_EQ(real, 5);
}

TEST(GameObjectExtensions, AScaffoldEndsAfterTwoFrames) {
  TestScene scene;
  const Ref<SceneObject> scaffold = SceneObject::Create("Scaffold");
  scaffold->Add("DestroyOnStart");
  // The object starts in this frame and is destroyed at the end of the next one at the earliest.
  scene.Frames(1);
  EXPECT_TRUE(scaffold);
  scene.Frames(2);
  EXPECT_FALSE(scaffold);
}

TEST(SceneManagerHelper, KnowsScenesByAPartOfTheirName) {
  TestScene scene;
  TestScene::Put("Scenes/LobbyScene_Network_Scene.scene", "[]");
  Scenes::Load("LobbyScene_Network_Scene");
  // Gives the load a frame to take effect before the scenes are searched.
  scene.Frames();
  EXPECT_TRUE(SceneManagerHelper::IsSceneLoaded("LobbyScene"));
  EXPECT_FALSE(SceneManagerHelper::IsSceneLoaded("BattleScene"));
}

}  // namespace
}  // namespace game
