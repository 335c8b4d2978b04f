// From the first scene to the loading scene, and from there to where the player belongs.
#include <gtest/gtest.h>

#include "engine/assets/Json.h"
#include "engine/core/Files.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/IInventoryScreen.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/ServerEvents.h"
#include "game/startup/LoadingScene.h"
#include "game/startup/ServiceInitializer.h"
#include "game/startup/StartupSceneary.h"

namespace game {
namespace {

// Lays out a small project with the scenes that a start passes through and an empty prefab for
// each service but one. The scene is held by a pointer because it has to be made after those files
// are written.
struct BootstrapTest : testing::Test {
  BootstrapTest() {
    TestScene::Put("project.json",
                   R"({"scenes": ["Test", "Loading_Scene", "bootstrap", "Other", "Player_Rendering_Scene"]})");
    TestScene::Put("Scenes/bootstrap.scene", R"([{"components": {"Bootstrap": {"serviceInitializer": "."},
                                                                 "ServiceInitializer": {}}}])");
    TestScene::Put("Scenes/Loading_Scene.scene", "[]");
    TestScene::Put("Scenes/Other.scene", "[]");
    TestScene::Put("Scenes/Player_Rendering_Scene.scene", "[]");
    for (const PersistentService& service : PersistentServices) {
      // Left out on purpose, so that a test can see what happens to a service without a prefab.
      if (service.className == "Preloader") continue;
      TestScene::Put("InitServices/" + std::string(service.prefabName) + ".prefab", "{}");
    }
    scene = std::make_unique<TestScene>();
    ControllersManager::Init();
    LoadingScene::Init();
  }
  // Names of the open scenes, each followed by a space, so one comparison also shows that no other
  // is open.
  std::string Open() const {
    std::string names;
    for (const Scene& open : Scenes::All()) names += open.name + " ";
    return names;
  }
  std::unique_ptr<TestScene> scene;
};

TEST_F(BootstrapTest, MakesTheServicesAndGivesWay) {
  Scenes::Load("bootstrap");
  scene->Frames(3);
  EXPECT_EQ(Open(), "Loading_Scene ");
  // The services outlive the bootstrap scene that made them; the suffix is added to each when it
  // is created.
  EXPECT_TRUE(Scenes::FindNamed("GameTimer [DontDestroyOnLoad]"));
  EXPECT_TRUE(Scenes::FindNamed("GraphicsManager [DontDestroyOnLoad]"));
  // A missing prefab costs a line in the log and that one service, not the start.
  EXPECT_NE(scene->Log().find("Error: Service Preloader with prefab Preloader not found\n"), std::string::npos);
}

TEST_F(BootstrapTest, TheLoadingSceneCallsOnceItIsThere) {
  int calls = 0, ends = 0;
  LoadingScene::LoadingSceneUnloaded() += [&ends] { ++ends; };
  LoadingScene::LoadIfNeed([&calls] { ++calls; });
  // The loading scene isn't open yet, so the callback waits for it and runs within the next two
  // frames.
  EXPECT_EQ(calls, 0);
  scene->Frames(2);
  EXPECT_EQ(calls, 1);
  LoadingScene::LoadIfNeed([&calls] { calls += 10; });
  // Now the scene is there and the callback runs inside the call: 1 + 10 = 11.
  EXPECT_EQ(calls, 11);
  Scenes::Load("Other", LoadMode::Additive);
  scene->Frames(2);
  // The last callback is kept, and runs again when another scene opens beside the loading scene:
  // 11 + 10 = 21.
  EXPECT_EQ(calls, 21);
  // Null takes the kept callback away. Loading the other scene alone then closes the loading
  // scene, which is told once and calls nothing.
  LoadingScene::LoadIfNeed(nullptr);
  Scenes::Load("Other");
  scene->Frames(2);
  EXPECT_EQ(calls, 21);
  EXPECT_EQ(ends, 1);
}

// Notes which screen it is asked to show, and stays empty if it is never asked.
struct View : Tracked, IInventoryPlayerView {
  std::string opened;
  void Init(std::string_view screenType, bool) override { opened = screenType; }
  void Open(bool) override {}
  void Close(Delegate<>) override {}
};

TEST_F(BootstrapTest, NewPlayersChooseTheirLookFirst) {
  constexpr IServiceInitializer services[] = {GameModelInit};
  TheGame::SetServices(services);
  // Called once for all three sign-ins: it is the event raised in each of them that leads to the
  // choice of screen.
  StartupSceneary::Start();
  const Json accounts = *ParseJson(*ReadFile("backend/testing/content/meta/accounts.json"));
  // Restores a profile with the two values that matter changed, and returns the screen that
  // opened. Each call has its own view, so nothing is left over from the one before.
  const auto signIn = [&](bool isFresh, int tutorialStep) {
    Json profile = accounts["player"];
    profile["ifi"] = isFresh;
    profile["pbi"]["ts"] = tutorialStep;
    Profile().Restore(profile.dump());
    View view;
    ControllersManager::Instance().AddController(view);
    Broadcaster::Raise(PlayerInitedByServer{});
    scene->Frames(2);
    return view.opened;
  };
  // No screen for a player who isn't fresh and is past step 0. The next two show that either
  // condition alone is enough.
  EXPECT_EQ(signIn(false, 3), "");
  EXPECT_EQ(signIn(false, 0), "FirstLoginScreen");
  EXPECT_EQ(signIn(true, 3), "FirstLoginScreen");
}

}  // namespace
}  // namespace game
