#include "game/bots/BotHelper.h"

#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "game/player/IGamePlayerController.h"

namespace game {

Vec3 BotHelper::EyeOf(const IGamePlayerController& player) {
  const Ref<SceneObject> head = player.HeadPoint();
  return head ? head->Position() : player.Object().Position();
}

std::optional<Vec3> BotHelper::FindAim(const IGamePlayerController& from, const IGamePlayerController& at,
                                       float reach) {
  if (at.IsInvisible()) return std::nullopt;
  const Vec3 eye = EyeOf(from);
  for (const Vec3 point : {at.Object().Position(), EyeOf(at)}) {
    if (glm::distance(eye, point) <= reach && !Physics::CastLine(eye, point, Layers::GetLayerMasks({"Level"})))
      return point;
  }
  return std::nullopt;
}

bool BotHelper::IsCovered(Vec3 own, Vec3 from) {
  const Vec3 toEyes{0, 0.7f, 0};
  return bool(Physics::CastLine(from + toEyes, own + toEyes, Layers::GetLayerMasks({"Level"})));
}

std::optional<Vec3> BotHelper::FindCover(Vec3 own, Vec3 from) {
  constexpr float Steps[] = {2, 4, 6}, Root = 0.9f;  // metres; Root: a player's middle above the ground
  constexpr int Ways = 10;
  const Vec3 ground = own - Vec3(0, Root, 0);
  for (const float step : Steps) {
    for (int way = 0; way < Ways; ++way) {
      const Vec3 aside = AngleAxis(360.0f / Ways * float(way), {0, 1, 0}) * Vec3(0, 0, step);
      const std::optional<Vec3> end = NavMesh::Current().Walk(ground, ground + aside);
      if (!end || glm::distance(*end, from) < glm::distance(own, from) / 2) continue;  // too near to the enemy
      if (IsCovered(*end + Vec3(0, Root, 0), from)) return end;
    }
  }
  return std::nullopt;
}

}  // namespace game
