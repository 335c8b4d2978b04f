#pragma once
#include <string>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"
#include "game/player/movement/PlayerMoveController.h"

namespace game {

// For tests: the components that let a TestBattle's players walk, set up as the game's own.
inline std::string MovingPlayer() {
  const TestScene scene{"[]", "build/content"};
  const auto player = Resources::Load<SceneObject>("PlayerRepresent");
  const MoveSettings& settings = *player->Find<PlayerMoveController>();
  return R"("PhotonTransformViewCustom": { "interpolationSpeedXZ": 8, "interpolationSpeedY": 10 },
      "CharacterController": { "height": 1.8, "radius": 0.4 }, "PlayerStateController": {},
      "TackleController": { "preset": "Data/TackleContainer" }, "PlayerMoveController": )" +
         WriteJson(settings);
}

}  // namespace game
