#pragma once
#include <memory>

#include "engine/core/Scene.h"
#include "game/startup/ILoadingTask.h"

namespace game {

struct PlayerCreated;

// Raises Complete once the room's scene is loaded and this client's player is in it. Its owner calls Stop after that,
// or earlier to give up.
class LoadRoomTask final : public ILoadingTask {
 public:
  LoadRoomTask() : ILoadingTask(100, "LMT", "Unable to load match resources") {}
  void Start() override;
  void Stop() override;
  float Progress() const override;  // how much of the room's scene is loaded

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
