#include "content/make/MapGround.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace make {

using engine::Vec3;

namespace {

const Cell* CellAt(const Plan& plan, float x, float z) {
  const int row = plan.RowAt(z), column = plan.ColumnAt(x);
  return plan.IsInside(row, column) ? &plan.At(row, column) : nullptr;
}

}  // namespace

float TopAt(const Plan& plan, float x, float z) {
  const float ground = plan.GroundAt(x, z);
  const Cell* cell = CellAt(plan, x, z);
  const Prop* prop = cell ? FindProp(cell->sign) : nullptr;
  if (!prop) return ground;
  const auto fromMiddle = [](float value) { return std::abs(value / CellSize - std::floor(value / CellSize) - 0.5f); };
  const bool isOn = fromMiddle(x) * CellSize < prop->size.x / 2 && fromMiddle(z) * CellSize < prop->size.z / 2;
  return isOn ? ground + prop->size.y : ground;
}

bool IsBelowBridge(const Plan& plan, Vec3 place) {
  const Cell* cell = CellAt(plan, place.x, place.z);
  return cell && cell->sign == '=' && place.y < BridgeHeight - BridgeThickness / 2;
}

float SkyShare(const Plan& plan, Vec3 place, Vec3 normal) {
  constexpr int Directions = 16;
  constexpr float Distances[] = {0.3f, 0.6f, 1, 1.5f, 2.1f, 2.8f, 3.7f, 5, 7}, BelowBridge = 0.35f;
  const Vec3 eye = place + normal * 0.15f;
  float sum = 0, most = 0;
  for (int i = 0; i < Directions; i++) {
    const float angle = (float(i) + 0.5f) * 2 * std::numbers::pi_v<float> / Directions;
    const Vec3 towards(std::cos(angle), 0, std::sin(angle));
    const float weight = std::max(0.f, glm::dot(towards, normal)) + std::max(0.2f, normal.y);
    float slope = 0;
    for (const float distance : Distances) {
      const Vec3 there = eye + towards * distance;
      slope = std::max(slope, (TopAt(plan, there.x, there.z) - eye.y) / distance);
    }
    sum += weight * (1 - slope / std::sqrt(1 + slope * slope));
    most += weight;
  }
  return sum / most * (IsBelowBridge(plan, eye) ? BelowBridge : 1);
}

Vec3 SunDirection(engine::Vec2 sun) { return engine::FromEuler({sun.x, sun.y, 0}) * Vec3(0, 0, 1); }

float ShadeOf(const Plan& plan, Vec3 place, Vec3 normal, engine::Vec2 sun) {
  constexpr float Step = 0.3f, Blur = 0.35f;
  constexpr engine::Vec2 Around[] = {{0, 0}, {Blur, Blur}, {-Blur, Blur}, {Blur, -Blur}, {-Blur, -Blur}};
  const Vec3 towards = SunDirection(sun) * -Step;
  float hidden = 0;
  for (const engine::Vec2 aside : Around) {
    Vec3 at = place + normal * 0.1f + Vec3(aside.x * (1 - std::abs(normal.x)), 0, aside.y * (1 - std::abs(normal.z)));
    while (at.y < WallTop && at.y >= TopAt(plan, at.x, at.z) - 0.02f && !IsBelowBridge(plan, at)) at += towards;
    hidden += at.y < WallTop;
  }
  return hidden / std::size(Around);
}

std::array<Quad, 6> BoxSides(Vec3 low, Vec3 high) {
  const auto at = [&](int x, int y, int z) { return Vec3(x ? high.x : low.x, y ? high.y : low.y, z ? high.z : low.z); };
  return {Quad{at(0, 1, 0), at(0, 1, 1), at(1, 1, 1), at(1, 1, 0)},
          Quad{at(0, 0, 0), at(1, 0, 0), at(1, 0, 1), at(0, 0, 1)},
          Quad{at(0, 0, 0), at(0, 1, 0), at(1, 1, 0), at(1, 0, 0)},
          Quad{at(1, 0, 1), at(1, 1, 1), at(0, 1, 1), at(0, 0, 1)},
          Quad{at(1, 0, 0), at(1, 1, 0), at(1, 1, 1), at(1, 0, 1)},
          Quad{at(0, 0, 1), at(0, 1, 1), at(0, 1, 0), at(0, 0, 0)}};
}

std::array<Quad, 6> BridgeSides(const Plan& plan, int row, int column) {
  const Vec3 corner(plan.West(column), BridgeHeight, plan.South(row));
  return BoxSides(corner - Vec3(0, BridgeThickness, 0), corner + Vec3(CellSize, 0, CellSize));
}

}  // namespace make
