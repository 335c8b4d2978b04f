#include "game/player/records/RoomPlayerFlags.h"

#include <string>

#include "engine/net/Room.h"

namespace game {
namespace {

constexpr std::string_view IsLoadingKey = "isLoading", IsInPauseKey = "isInPause", TeamKey = "team";

template <class T> void SetMine(std::string_view key, T value) {
  Room& room = Room::Current();
  if (!room.IsReady() || room.Me().properties.Get<T>(key) == value) return;
  room.SetMyProperties({{std::string(key), value}});
}

}  // namespace

bool PlayerLoadingExtention::IsLoading(const RoomPlayer& player) { return player.properties.Get<bool>(IsLoadingKey); }
void PlayerLoadingExtention::SetIsLoading(bool isLoading) { SetMine(IsLoadingKey, isLoading); }

bool PlayerPauseExtention::InPause(const RoomPlayer& player) { return player.properties.Get<bool>(IsInPauseKey); }
void PlayerPauseExtention::SetInPause(bool isInPause) { SetMine(IsInPauseKey, isInPause); }

Team PlayerTeamExtention::GetTeam(const RoomPlayer& player) {
  const Team team{player.properties.Get<std::uint8_t>(TeamKey)};
  return EnumName(team).empty() ? Team::none : team;
}
void PlayerTeamExtention::SetTeam(Team team) { SetMine(TeamKey, static_cast<std::uint8_t>(team)); }

}  // namespace game
