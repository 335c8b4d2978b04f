#include "content/make/Outlook.h"

#include <algorithm>

#include "content/make/MapGround.h"

namespace make {

using engine::Vec3;

namespace {

constexpr float Eyes = 1.6f, Waist = 0.9f;  // metres; things below the waist leave most of the picture free
constexpr int HalfWidth = 40;               // degrees

// Metres from `from` towards `heading` to the first thing higher than `height` above the floor, at most `most`.
float Free(const Plan& plan, Vec3 from, float heading, float height, float most) {
  constexpr float Step = 0.1f;
  const Vec3 way = engine::FromEuler({0, heading, 0}) * Vec3(0, 0, 1);
  float distance = 0;
  while (distance < most && TopAt(plan, from.x + way.x * distance, from.z + way.z * distance) < from.y + height)
    distance += Step;
  return distance;
}

Outlook Look(const Plan& plan, Vec3 from, float heading) {
  constexpr float Near = 4, Far = 40;
  Outlook look{.heading = heading, .ahead = Far};
  for (int aside = -HalfWidth; aside <= HalfWidth; aside++)
    look.nearShare += Free(plan, from, heading + float(aside), Waist, Near) < Near;
  look.nearShare /= 2 * HalfWidth + 1;
  for (const float aside : {-3.f, 0.f, 3.f})
    look.ahead = std::min(look.ahead, Free(plan, from, heading + aside, Eyes, look.ahead));
  return look;
}

// Whether nothing stands between two points.
bool IsFree(const Plan& plan, Vec3 from, Vec3 to) {
  const int steps = int(glm::distance(from, to) / 0.25f) + 1;
  const Vec3 half(0, BridgeThickness / 2, 0);
  for (int i = 1; i < steps; i++) {
    const Vec3 at = glm::mix(from, to, float(i) / float(steps));
    if (at.y < TopAt(plan, at.x, at.z)) return false;
    if (IsBelowBridge(plan, at - half) && !IsBelowBridge(plan, at + half)) return false;
  }
  return true;
}

}  // namespace

Outlook LookOut(const Plan& plan, Vec3 place, float wayOut) {
  constexpr int Step = 5, HalfTurn = 180;
  Outlook farthest;
  for (int aside = 0; aside <= HalfTurn; aside += Step) {
    for (const int turn : {aside, -aside}) {
      const Outlook look = Look(plan, place, wayOut + float(turn));
      if (look.ShowsALane()) return look;
      if (look.ahead > farthest.ahead) farthest = look;
    }
  }
  return farthest;
}

bool Sees(const Plan& plan, Vec3 from, Vec3 to, float step) {
  from.y += Eyes;
  to.y += Eyes;
  if (step == 0) return IsFree(plan, from, to);
  const Vec3 aside = engine::Normalized(glm::cross(to - from, Vec3(0, 1, 0))) * step;
  const Vec3 steps[] = {Vec3(0), aside, -aside};
  return std::ranges::any_of(steps, [&](Vec3 one) {
    return std::ranges::any_of(steps, [&](Vec3 other) { return IsFree(plan, from + one, to + other); });
  });
}

}  // namespace make
