#include "game/startup/tasks/LoadRoomTask.h"

#include <gtest/gtest.h>

#include "engine/net/Room.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"

namespace game {
namespace {

TEST(LoadRoomTask, WaitsForTheSceneAndOnesOwnPlayer) {
  TestScene scene;
  ControllersManager::Init();
  Broadcaster::Init();
  IBroadcaster& events = Bus();
  int completed = 0;
  LoadRoomTask task;
  task.Complete += [&completed](ILoadingTask&) { ++completed; };
  task.Start();

  const auto lobbyPlayer = [&events](bool isMine) {
    events.Invoke(BroadcasterEventCodes::LobbyPlayerInstantiated, {Ref<Tracked>(), isMine});
  };
  const auto load = std::make_shared<SceneLoad>();
  load->progress = 0.5f;
  Room::Current().LevelLoading.Raise(load);
  EXPECT_EQ(task.Progress(), 0.5f);
  load->Completed.Raise();
  EXPECT_EQ(task.Progress(), 1);
  lobbyPlayer(false);
  EXPECT_EQ(completed, 0);
  lobbyPlayer(true);
  EXPECT_EQ(completed, 1);

  task.Stop();
  lobbyPlayer(true);
  Room::Current().LevelLoading.Raise(nullptr);
  EXPECT_EQ(completed, 1);
}

}  // namespace
}  // namespace game
