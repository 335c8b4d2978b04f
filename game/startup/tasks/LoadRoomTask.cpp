#include "game/startup/tasks/LoadRoomTask.h"

#include "engine/net/Room.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerEvents.h"

namespace game {

using enum BroadcasterEventCodes;

void LoadRoomTask::Start() {
  Room::Current().LevelLoading += {this, &LoadRoomTask::OnSceneLoading};
  IBroadcaster& events = Bus();
  events.AddListener(PlayerCreated, {this, &LoadRoomTask::OnPlayerCreated});
  events.AddListener(LobbyPlayerInstantiated, {this, &LoadRoomTask::OnLobbyPlayerCreated});
}

void LoadRoomTask::Stop() {
  Room::Current().LevelLoading -= {this, &LoadRoomTask::OnSceneLoading};
  if (m_load) m_load->Completed -= {this, &LoadRoomTask::OnSceneLoaded};
  IBroadcaster& events = Bus();
  events.RemoveListener(PlayerCreated, {this, &LoadRoomTask::OnPlayerCreated});
  events.RemoveListener(LobbyPlayerInstantiated, {this, &LoadRoomTask::OnLobbyPlayerCreated});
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

void LoadRoomTask::OnPlayerCreated(EventParams arguments) {
  const Ref<IGamePlayerController> player = arguments.Next<PlayerCreationEventData>().Controller;
  if (player && !player->IsCurrentPlayer()) return;
  m_isPlayerCreated = true;
  Check();
}

void LoadRoomTask::OnLobbyPlayerCreated(EventParams arguments) {
  if (!arguments.ElementAt<bool>(1)) return;
  m_isPlayerCreated = true;
  Check();
}

void LoadRoomTask::Check() {
  if (m_isPlayerCreated && m_isSceneLoaded) Complete.Raise(*this);
}

}  // namespace game
