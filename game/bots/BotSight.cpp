#include "game/bots/BotSight.h"

#include "engine/physics/Physics.h"
#include "game/player/IGamePlayerController.h"

namespace game {

Vec3 EyeOf(const IGamePlayerController& player) {
  const Ref<SceneObject> head = player.HeadPoint();
  return head ? head->Position() : player.Object().Position();
}

std::optional<Vec3> FindAim(const IGamePlayerController& from, const IGamePlayerController& at) {
  constexpr float Reach = 30;
  const Vec3 eye = EyeOf(from);
  for (const Vec3 point : {at.Object().Position(), EyeOf(at)}) {
    if (glm::distance(eye, point) <= Reach && !Physics::CastLine(eye, point, Layers::Mask({"Level"}))) return point;
  }
  return std::nullopt;
}

}  // namespace game
