#include "engine/core/Scene.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace engine {
namespace {

std::string story;

std::string TakeStory() { return std::exchange(story, ""); }

// Writes down each hook as "name.hook".
struct Witness : Component {
  void Tell(const char* hook) const { story += Object().name + "." + hook + " "; }
  void OnCreate() override { Tell("create"); }
  void OnEnable() override { Tell("enable"); }
  void OnStart() override { Tell("start"); }
  void OnDisable() override { Tell("disable"); }
  void OnDestroy() override { Tell("destroy"); }
};

struct TickingWitness : Witness {
  void OnStep() override { Tell("step"); }
  void OnFrame() override { Tell("frame"); }
  void OnLateFrame() override { Tell("late"); }
};

struct EarlyWitness : TickingWitness {
  static constexpr int Order = -10;
};

class SceneTest : public testing::Test {
 protected:
  SceneTest() { story.clear(); }
  TestScene scene;
};

TEST_F(SceneTest, WalksAnObjectThroughItsLife) {
  SceneObject& top = SceneObject::Create("top");
  top.SetActive(false);
  SceneObject& child = SceneObject::Create("child", top);
  top.Add<Witness>();
  child.Add<Witness>();
  EXPECT_EQ(TakeStory(), "");
  top.SetActive(true);
  EXPECT_EQ(TakeStory(), "top.create child.create top.enable child.enable ");
  scene.Frames(2);
  EXPECT_EQ(TakeStory(), "top.start child.start ");
  child.SetActive(false);
  top.SetActive(false);
  EXPECT_EQ(TakeStory(), "child.disable top.disable ");
  top.SetActive(true);
  scene.Frames();
  EXPECT_EQ(TakeStory(), "top.enable ");
  top.SetActive(false);
  for (const bool active : {true, false}) child.SetActive(active);
  top.SetActive(true);
  EXPECT_EQ(TakeStory(), "top.disable top.enable ") << "as it was set while nobody saw it";

  const Ref<SceneObject> ref = top;
  top.Destroy();
  EXPECT_TRUE(ref && child.IsEnding());
  scene.Frames();
  EXPECT_EQ(TakeStory(), "top.disable top.destroy child.destroy ");
  EXPECT_FALSE(ref);
}

TEST_F(SceneTest, WhatNeverWasActiveIsNeitherCreatedNorDestroyed) {
  SceneObject& object = SceneObject::Create("object");
  object.SetActive(false);
  object.Add<Witness>();
  object.DestroyNow();
  EXPECT_EQ(TakeStory(), "");
}

TEST_F(SceneTest, TicksByOrderAndLetsNewcomersWait) {
  struct Spawner : Component {
    void OnFrame() override {
      if (!spawned) spawned = SceneObject::Create("new").Add<TickingWitness>();
    }
    Ref<Component> spawned;
  };
  scene.Add<TickingWitness>("late");
  scene.Add<EarlyWitness>("early");
  scene.Add<Spawner>();
  TakeStory();
  scene.Frames();
  EXPECT_EQ(
      TakeStory(),
      "late.start early.start early.step late.step early.frame late.frame new.create new.enable early.late late.late ");
  scene.Frames();
  EXPECT_EQ(TakeStory(),
            "new.start early.step late.step new.step early.frame late.frame new.frame early.late late.late new.late ");
}

TEST_F(SceneTest, WhatIsNewIsPosedBeforeItIsDrawn) {
  struct Posed : Component {
    void OnStart() override { story += "start "; }
    void OnAnimate() override { story += "pose "; }
  };
  struct Spawner : Component {
    void OnFrame() override {
      SceneObject::Create("new").Add<Posed>();
      Enable(false);
    }
  };
  scene.Add<Spawner>();
  scene.Frames();
  EXPECT_EQ(TakeStory(), "pose ");
  scene.Frames();
  EXPECT_EQ(TakeStory(), "start pose ");
}

TEST_F(SceneTest, DestroyNowWorksFromOnesOwnMethod) {
  struct Suicidal : Witness {
    void OnFrame() override {
      Object().DestroyNow();
      Tell("still here");
    }
  };
  scene.Add<Suicidal>("s");
  TakeStory();
  scene.Frames();
  EXPECT_EQ(TakeStory(), "s.start s.disable s.destroy s.still here ");
}

TEST_F(SceneTest, AHookMayEndTheBranchThatItGoesWith) {
  struct Avenger : Witness {
    ~Avenger() override { story += "gone "; }
    void OnDisable() override { Object().Root().DestroyNow(); }
  };
  for (const bool endsComponent : {false, true}) {
    SceneObject& top = SceneObject::Create("top");
    Avenger& avenger = SceneObject::Create("child", top).Add<Avenger>();
    TakeStory();
    endsComponent ? avenger.Destroy() : avenger.Object().Destroy();
    scene.Frames();
    EXPECT_EQ(TakeStory(), "child.destroy gone ");
  }
}

TEST_F(SceneTest, AThrowingHookIsLoggedAndGoesOn) {
  struct Thrower : Component {
    void OnFrame() override { throw std::runtime_error("broken"); }
  };
  scene.Add<Thrower>("Bob");
  scene.Frames(2);
  const std::string line = "Exception: broken\n";
  EXPECT_EQ(scene.Log(), line + line);
}

TEST_F(SceneTest, KeepsPosesWhenParentsChange) {
  SceneObject& parent = SceneObject::Create("parent");
  parent.SetLocalPosition({1, 2, 3});
  parent.SetLocalRotation(FromEuler({0, 90, 0}));
  parent.SetLocalScale(Vec3(2));
  SceneObject& child = SceneObject::Create("child");
  child.SetPosition({5, 0, 0});
  child.SetParent(parent);
  EXPECT_LT(glm::distance(child.Position(), {5, 0, 0}), 1e-5f);
  EXPECT_LT(glm::distance(child.Scale(), Vec3(1)), 1e-5f);

  const std::uint32_t version = child.PoseVersion();
  parent.SetPosition({0, 0, 0});
  EXPECT_NE(child.PoseVersion(), version);
  child.SetParent(nullptr, Keep::LocalPose);
  EXPECT_EQ(child.Position(), child.LocalPosition());
  EXPECT_THROW(parent.SetParent(parent), std::logic_error);
}

TEST_F(SceneTest, SiblingsStandWhereTheyArePut) {
  SceneObject& top = SceneObject::Create("top");
  for (const char* name : {"a", "b", "c", "d"}) SceneObject::Create(name, top);
  top.FindChild("d")->SetSiblingIndex(0);
  top.FindChild("b")->SetSiblingIndex(9);
  std::string order;
  for (const SceneObject* child : top.Children()) order += child->name;
  EXPECT_EQ(order, "dacb");
}

TEST_F(SceneTest, PosesStayFinite) {
  SceneObject& flat = SceneObject::Create("flat");
  SceneObject& child = SceneObject::Create("child", flat);
  child.SetPosition({1, 2, 3});
  child.SetPosition({1, NAN, 3});
  child.SetLocalRotation(Quat(NAN, 0, 0, 0));
  EXPECT_EQ(child.Position(), Vec3(1, 2, 3));
  EXPECT_EQ(scene.Log(),
            "Error: A position for child that isn't finite\nError: A rotation for child that isn't finite\n");
  flat.SetLocalScale(Vec3(0));
  child.SetPosition({4, 5, 6});
  flat.SetLocalScale(Vec3(1));
  EXPECT_EQ(child.Position(), Vec3(0));
  EXPECT_EQ(scene.Log(), "");
}

TEST_F(SceneTest, ASingleLoadEndsTheOldSceneFirst) {
  TestScene::Put("Scenes/Next.scene", R"([{"name": "fresh"}])");
  scene.Add<Witness>("old");
  SceneObject& kept = SceneObject::Create("kept");
  kept.Add<Witness>();
  Scenes::KeepForever(kept);
  Scenes::Unloaded() += [](const Scene&) { story += "unloaded "; };
  Scenes::Loaded() += [](const Scene&, LoadMode) { throw std::runtime_error("and the others are still told"); };
  Scenes::Loaded() += [](const Scene& loaded, LoadMode) { story += "loaded " + loaded.name + " "; };
  Scenes::ActiveChanged() += [](const Scene& active) { story += "active " + active.name + " "; };
  TakeStory();
  Scenes::Load("Next");
  EXPECT_EQ(TakeStory(), "");
  scene.Frames();
  EXPECT_EQ(TakeStory(), "old.disable old.destroy unloaded loaded Next active Next kept.start ");
  EXPECT_TRUE(Scenes::FindNamed("fresh") && Scenes::FindNamed("kept"));
  EXPECT_EQ(scene.Errors(), "Exception: and the others are still told\n");
}

TEST_F(SceneTest, WhoGoesWithTheLastSceneLivesThroughNoMoreFrame) {
  TestScene::Put("Scenes/Next.scene", "[]");
  SceneObject& guest = scene.Add<TickingWitness>("guest").Object();
  Scenes::KeepForever(guest);
  Scenes::Loaded() += [&guest](const Scene&, LoadMode) { guest.Destroy(); };
  scene.Frames();
  TakeStory();
  Scenes::Load("Next");
  scene.Frames();
  EXPECT_EQ(TakeStory(), "guest.disable guest.destroy ");
}

struct Testator : Component {
  void OnDestroy() override { SceneObject::Create("legacy"); }
};

TEST_F(SceneTest, AllScenesButTheLastCanBeUnloaded) {
  TestScene::Put("Scenes/Annex.scene", "[]");
  Scenes::Load("Annex", LoadMode::Additive);
  scene.Frames();
  Scenes::ActiveChanged() += [](const Scene& active) { story += "active " + active.name + " "; };
  Scenes::Unloaded() += [](const Scene& gone) { story += "gone " + gone.name + " "; };
  scene.Add<Testator>();
  for (const char* name : {"", "Test", "Annex"}) Scenes::Unload(name);
  scene.Frames();
  EXPECT_EQ(story, "gone Test active Annex ");
  EXPECT_TRUE(Scenes::FindNamed("legacy"));
  EXPECT_EQ(Scenes::All().size(), 1u);
  EXPECT_EQ(scene.Log(), "Error: The scene  is not open\nError: The only scene can't be unloaded: Annex\n");
}

TEST_F(SceneTest, AHeldLoadWaitsWithoutHoldingUpOthers) {
  TestScene::Put("Scenes/Held.scene", R"([{"name": "held"}])");
  TestScene::Put("Scenes/Other.scene", R"([{"name": "other"}])");
  std::shared_ptr<SceneLoad> load = Scenes::LoadAsync("Held", LoadMode::Additive);
  load->allowActivation = false;
  Scenes::Load("Other", LoadMode::Additive);
  scene.Frames(3);
  EXPECT_FLOAT_EQ(load->progress, 0.9f);
  EXPECT_TRUE(Scenes::FindNamed("other") && !Scenes::FindNamed("held"));
  load->allowActivation = true;
  scene.Frames();
  EXPECT_TRUE(load->done && Scenes::FindNamed("held"));
  EXPECT_EQ(Scenes::LoadAsync("Nowhere"), nullptr);
}

TEST_F(SceneTest, AnUnknownLayerIsTheLast) {
  EXPECT_EQ(Layers::GetLayerMasks({}), LayerMask{0});
  EXPECT_EQ(Layers::GetLayerMasks({"Default", "UI", "Misspelt"}), LayerMask{1u << 31 | 3u});
}

}  // namespace
}  // namespace engine
