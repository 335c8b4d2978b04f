#include "game/startup/tasks/LoadRoomTask.h"

#include "engine/net/Room.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/IGamePlayerController.h"
#include "game/session/room/RoomEvents.h"

namespace game {

void LoadRoomTask::Start() {
  Room::Current().LevelLoading += {this, &LoadRoomTask::OnSceneLoading};
  Broadcaster::On<PlayerCreated>() += {this, &LoadRoomTask::OnPlayerCreated};
  Broadcaster::On<LobbyPlayerInstantiated>() += {this, &LoadRoomTask::OnOwnPlayerCreated};
}

void LoadRoomTask::Stop() {
  Room::Current().LevelLoading -= {this, &LoadRoomTask::OnSceneLoading};
  if (m_load) m_load->Completed -= {this, &LoadRoomTask::OnSceneLoaded};
  Broadcaster::On<PlayerCreated>() -= {this, &LoadRoomTask::OnPlayerCreated};
  Broadcaster::On<LobbyPlayerInstantiated>() -= {this, &LoadRoomTask::OnOwnPlayerCreated};
}

float LoadRoomTask::Progress() const {
  if (m_isSceneLoaded) return 1;
  return m_load ? m_load->progress : 0;
}

void LoadRoomTask::OnSceneLoading(std::shared_ptr<SceneLoad> load) {
  m_load = std::move(load);
  if (!m_load) return OnSceneLoaded();
  m_load->allowActivation = true;
  m_load->Completed += {this, &LoadRoomTask::OnSceneLoaded};
}

void LoadRoomTask::OnSceneLoaded() {
  m_isSceneLoaded = true;
  Check();
}

void LoadRoomTask::OnPlayerCreated(const PlayerCreated& created) {
  if (created.player.IsCurrentPlayer()) OnOwnPlayerCreated();
}

void LoadRoomTask::OnOwnPlayerCreated() {
  m_isPlayerCreated = true;
  Check();
}

void LoadRoomTask::Check() {
  if (m_isPlayerCreated && m_isSceneLoaded) Complete.Raise(*this);
}

}  // namespace game
