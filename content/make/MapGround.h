// How high a place of a map is, and how much of the sky and the sun it sees.
#pragma once
#include <array>

#include "content/make/Plan.h"

namespace make {

// The height of the ground with all that stands on it, without bridges.
float TopAt(const Plan&, float x, float z);

bool IsBelowBridge(const Plan&, engine::Vec3 place);

// Share of the sky that a point of the map sees, 0 to 1.
float SkyShare(const Plan&, engine::Vec3 place, engine::Vec3 normal);

engine::Vec3 SunDirection(engine::Vec2 sun);  // degrees: how steep it shines, and towards where

// How much of the sun the map hides from a place, 0 to 1.
float ShadeOf(const Plan&, engine::Vec3 place, engine::Vec3 normal, engine::Vec2 sun);

using Quad = std::array<engine::Vec3, 4>;  // clockwise seen from outside
std::array<Quad, 6> BoxSides(engine::Vec3 low, engine::Vec3 high);
std::array<Quad, 6> BridgeSides(const Plan&, int row, int column);

}  // namespace make
