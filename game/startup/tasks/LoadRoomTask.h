#pragma once
#include <memory>

#include "engine/core/Scene.h"
#include "game/startup/ILoadingTask.h"

namespace game {

struct PlayerCreated;

// Complete once the room's scene stands and one's own player in it. Its owner ends it then, or earlier to give up.
class LoadRoomTask final : public ILoadingTask {
 public:
  void Start() override;
  void Stop() override;
  int Weight() const override { return 100; }
  float Progress() const override;  // of the scene
  std::string ErrorMsg() const override { return "Unable to load match resources"; }
  std::string ErrorCode() const override { return "LMT"; }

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
