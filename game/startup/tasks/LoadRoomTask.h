#pragma once
#include <memory>

#include "engine/core/Scene.h"
#include "game/startup/ILoadingTask.h"

namespace game {

struct PlayerCreated;

// Complete once the room's scene stands and one's own player in it. Its owner ends it then, or earlier to give up.
class LoadRoomTask final : public ILoadingTask {
 public:
  LoadRoomTask() : ILoadingTask(100, "LMT", "Unable to load match resources") {}
  void Start() override;
  void Stop() override;
  float Progress() const override;  // of the scene

 private:
  void OnSceneLoading(std::shared_ptr<SceneLoad> load);
  void OnSceneLoaded();
  void OnPlayerCreated(const PlayerCreated& created);
  void OnOwnPlayerCreated();
  void Check();

  std::shared_ptr<SceneLoad> m_load;
  bool m_isPlayerCreated = false, m_isSceneLoaded = false;
};

}  // namespace game
