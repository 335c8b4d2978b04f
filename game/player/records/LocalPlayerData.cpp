#include "game/player/records/LocalPlayerData.h"

#include "engine/net/Room.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/records/RoomPlayerFlags.h"

namespace game {

static constexpr std::string_view c_PlayerSnapshotPrefsKey = "PlayerSnapshot";

void LocalPlayerData::SavePlayerSnapshot(const IGamePlayerController& player) {
  LocalPlayerSnapshot snapshot;
  for (const auto& part : player.Object().FindAll<ISnapshotRestoreable>()) part->Save(snapshot);
  snapshot.Team = static_cast<int>(PlayerTeamExtention::GetTeam(Room::Current().Me()));
  PlayerPrefsWrapper::SetString(c_PlayerSnapshotPrefsKey, WriteJson(snapshot));
}

std::optional<LocalPlayerSnapshot> LocalPlayerData::GetLocalPlayerSnapshot() {
  LocalPlayerSnapshot snapshot;
  const std::string text = PlayerPrefsWrapper::GetString(c_PlayerSnapshotPrefsKey, "");
  return !text.empty() && ReadJson(text, snapshot) ? std::optional(snapshot) : std::nullopt;
}

void LocalPlayerData::RestoreFromCurrnetSnapshot(IGamePlayerController& player, bool deleteSnapshot) {
  if (!player.IsCurrentPlayer() || !player.IsInitialized()) {
    return CinderLog::LogError("This player is remote or not initialized");
  }
  const std::optional<LocalPlayerSnapshot> snapshot = GetLocalPlayerSnapshot();
  if (!snapshot) return;
  for (const auto& part : player.Object().FindAll<ISnapshotRestoreable>())
    if (snapshot->Health > 0 || part->OutlastsDeath()) part->Restore(*snapshot);
  if (deleteSnapshot) DeleteSnapshot();
}

void LocalPlayerData::DeleteSnapshot() { PlayerPrefsWrapper::Delete(c_PlayerSnapshotPrefsKey); }

}  // namespace game
