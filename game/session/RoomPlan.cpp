#include "game/session/RoomPlan.h"

#include <random>

#include "game/foundation/tools/Format.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

constexpr int MAX_PLAYERS = 8;
constexpr auto LobbyScene = "LobbyScene_Network_Scene";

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

Properties RoomPlan::SearchedProperties() const {
  return {{std::string(RoomPropertyKeys::Mode), static_cast<std::int32_t>(mode)},
          {std::string(RoomPropertyKeys::Map), map},
          {std::string(RoomPropertyKeys::RoomType), static_cast<std::int32_t>(type)}};
}

// A battle's room opens once somebody plays in it.
RoomSettings RoomPlan::Settings() const {
  return {.most = MAX_PLAYERS,
          .open = type == game::RoomType::Lobby,
          .visible = mode != GameModeType::Test,
          .properties = SearchedProperties()};
}

int RoomPlan::MostPlayers() const {
  const bool isForOne = mode == GameModeType::BuildingPath || mode == GameModeType::Art || mode == GameModeType::Test;
  return isForOne ? 1 : MAX_PLAYERS;
}

// Not from the game's own generator, whose numbers may be the same on two machines.
std::string NewRoomName() {
  std::random_device random;
  const auto digits = [&](int count) {
    std::string text;
    while (count-- > 0) text += "0123456789abcdef"[random() % 16];
    return text;
  };
  return "Cinderholt " + digits(8) + "-" + digits(4) + "-4" + digits(3) + "-" + "89ab"[random() % 4] + digits(3) + "-" +
         digits(12);
}

}  // namespace game
