#include "game/session/RoomPlan.h"

#include "engine/net/Room.h"
#include "game/data/ModeData.h"
#include "game/foundation/tools/Guid.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

constexpr int MAX_PLAYERS = 8;
constexpr auto LobbyScene = "LobbyScene_Network_Scene";

std::string NewRoomName() { return "Cinderholt " + NewGuid(); }

Properties SearchedProperties(const RoomPlan& plan) {
  return {{std::string(RoomPropertyKeys::Mode), static_cast<std::int32_t>(plan.mode)},
          {std::string(RoomPropertyKeys::Map), plan.map},
          {std::string(RoomPropertyKeys::RoomType), static_cast<std::int32_t>(plan.type)}};
}

// A battle's room opens once somebody plays in it.
RoomSettings Settings(const RoomPlan& plan) {
  return {.most = MAX_PLAYERS,
          .open = plan.type == game::RoomType::Lobby,
          .visible = plan.mode != GameModeType::Test,
          .properties = SearchedProperties(plan)};
}

int MostPlayers(const RoomPlan& plan) {
  const bool isForMany = plan.mode == GameModeType::None || plan.mode == GameModeType::Random;
  return IsForDevelopers(plan.mode) && !isForMany ? 1 : MAX_PLAYERS;
}

}  // namespace

RoomPlan RoomPlan::Lobby(std::string name) {
  return {.type = game::RoomType::Lobby, .map = LobbyScene, .name = name.empty() ? NewRoomName() : std::move(name)};
}

RoomPlan RoomPlan::Match(const MatchStartData& match, bool isHost) {
  return {.type = game::RoomType::Game,
          .mode = match.GameModeType,
          .map = match.SceneName,
          .name = match.IsValid() ? match.RoomID : "",
          .isHost = isHost};
}

bool RoomPlan::Enter() const {
  Room& room = Room::Current();
  if (type == game::RoomType::Lobby && !name.empty()) return room.JoinOrCreate(name, Settings(*this));
  if (isHost) return room.Create(name, Settings(*this));
  if (!name.empty()) return room.Join(name);
  return room.JoinRandom(SearchedProperties(*this), MostPlayers(*this));
}

bool RoomPlan::EnterOwn() const { return Room::Current().JoinOrCreate(NewRoomName(), Settings(*this)); }

}  // namespace game
