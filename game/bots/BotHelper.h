#pragma once
#include <optional>

#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;

// What a bot sees of a battle.
struct BotHelper {
  static Vec3 EyeOf(const IGamePlayerController& player);

  // Where a shot from the eye of `from` would hit `at`: the body, or else the head. Empty: `at` is out of sight,
  // invisible or too far away for bots.
  static std::optional<Vec3> FindAim(const IGamePlayerController& from, const IGamePlayerController& at,
                                     float reach = 30);

  static bool IsCovered(Vec3 own, Vec3 from);  // somebody at `from` doesn't see the eyes of somebody at `own`

  // The nearest place around `own` that somebody at `from` doesn't see. Empty: there is none within a few steps.
  static std::optional<Vec3> FindCover(Vec3 own, Vec3 from);
};

}  // namespace game
