#pragma once
#include <cmath>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"
#include "game/player/movement/PlayerMoveController.h"

namespace game {

// For tests: a frame rate, maybe with one frame that takes 0.3 s.
struct Pace {
  int rate;
  bool hasHitch = false;

  void Run(double seconds) const {
    constexpr double Hitch = 0.3;
    if (hasHitch) Engine::Current().Step(Hitch);
    for (long left = std::lround((seconds - (hasHitch ? Hitch : 0)) * rate); left-- > 0;)
      Engine::Current().Step(1.0 / rate);
  }
};

constexpr Pace Paces[] = {{60}, {20}, {30}, {120}, {60, true}};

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
