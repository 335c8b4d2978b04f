#pragma once
#include <optional>

#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

struct IGamePlayerController;

// What a bot sees of a battle.
struct BotHelper {
  static Vec3 EyeOf(const IGamePlayerController& player);

  // Where a shot from its eye would reach the other: the body, else the head. None: hidden, invisible, or too far for
  // bots.
  static std::optional<Vec3> FindAim(const IGamePlayerController& from, const IGamePlayerController& at,
                                     float reach = 30);

  static bool IsCovered(Vec3 own, Vec3 from);  // the other's eyes don't see one's own

  // The nearest place around one's own that somebody who stands there doesn't see. None: too far for a few steps.
  static std::optional<Vec3> FindCover(Vec3 own, Vec3 from);
};

}  // namespace game
