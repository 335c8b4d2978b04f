#include "content/make/Outlook.h"

#include <algorithm>

#include "content/make/MapGround.h"

namespace make {

using engine::Vec3;

namespace {

constexpr float Eyes = 1.6f, Waist = 0.9f;  // what is lower leaves most of the picture free
constexpr int HalfWidth = 40;               // degrees

// Metres until something stands higher than that above the floor, at most `most`.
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

}  // namespace make
