#include "game/startup/tasks/LoadRoomTask.h"

#include <gtest/gtest.h>

#include "engine/net/Room.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/session/room/RoomEvents.h"
#include "tests/TestPlayer.h"

namespace game {
namespace {

struct Somebody : TestPlayer {
  bool IsCurrentPlayer() const override { return false; }
};

TEST(LoadRoomTask, WaitsForTheSceneAndOnesOwnPlayer) {
  TestScene scene;
  ControllersManager::Init();
  int completed = 0;
  LoadRoomTask task;
  task.Complete += [&completed](ILoadingTask&) { ++completed; };
  task.Start();

  const auto enterLobby = [] { Broadcaster::Raise(LobbyPlayerInstantiated{nullptr}); };
  const auto load = std::make_shared<SceneLoad>();
  load->progress = 0.5f;
  Room::Current().LevelLoading.Raise(load);
  EXPECT_EQ(task.Progress(), 0.5f);
  load->Completed.Raise();
  EXPECT_EQ(task.Progress(), 1);
  EXPECT_EQ(completed, 0);
  Broadcaster::Raise(PlayerCreated{scene.Add<Somebody>()});
  EXPECT_EQ(completed, 0) << "others may be there before";
  enterLobby();
  EXPECT_EQ(completed, 1);

  task.Stop();
  enterLobby();
  Room::Current().LevelLoading.Raise(nullptr);
  EXPECT_EQ(completed, 1);
}

}  // namespace
}  // namespace game
