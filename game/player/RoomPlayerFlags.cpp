#include "game/player/RoomPlayerFlags.h"

#include <string>

#include "engine/net/Room.h"

namespace game {
namespace {

constexpr std::string_view IsLoadingKey = "isLoading", IsInPauseKey = "isInPause";

void SetMine(std::string_view key, bool value) {
  Room& room = Room::Current();
  if (!room.IsReady() || room.Me().properties.Get<bool>(key) == value) return;
  room.SetMyProperties({{std::string(key), value}});
}

}  // namespace

bool PlayerLoadingExtention::IsLoading(const RoomPlayer& player) { return player.properties.Get<bool>(IsLoadingKey); }
void PlayerLoadingExtention::SetIsLoading(bool isLoading) { SetMine(IsLoadingKey, isLoading); }

bool PlayerPauseExtention::InPause(const RoomPlayer& player) { return player.properties.Get<bool>(IsInPauseKey); }
void PlayerPauseExtention::SetInPause(bool isInPause) { SetMine(IsInPauseKey, isInPause); }

}  // namespace game
