#pragma once
#include <functional>
#include <memory>
#include <string>
#include "engine/core/Scene.h"
#include "game/startup/ILoadingTask.h"

namespace game {

struct LoadingScene {
  static void Init();                                   // start-up hook
  static void LoadIfNeed(std::function<void()> there);  // shows the loading scene, then calls; there already: at once
  static Event<>& LoadingSceneUnloaded();
};

// Done once the room's scene stands and one's own player in it.
class LoadRoomTask : public ILoadingTask {
 public:
  explicit LoadRoomTask(std::shared_ptr<SceneLoad>);  // none: the scene is there
  void Start() override;
  void Stop() override;
  int Weight() const override { return 100; }
  float Progress() const override;  // of the scene
  std::string ErrorMsg() const override;
  std::string ErrorCode() const override;
};

// Drops everything that came from a server, so that the game can start again.
class ExecuteOnResetTask : public ITask<ExecuteOnResetTask> {
 public:
  void Start() override;
  void Stop() override {}
};

}  // namespace game
