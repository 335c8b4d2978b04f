#pragma once
#include <span>

#include "engine/core/Math.h"
#include "engine/physics/PhysicsSettings.h"

namespace engine {

// A navigation mesh as Detour loads it; from then on Detour owns the bytes.
struct NavMeshData {
  unsigned char* bytes = nullptr;  // none: nothing to walk on
  int size = 0;
};

NavMeshData BuildNavMesh(std::span<const Vec3> points, std::span<const int> triangles, const NavSettings& settings);

}  // namespace engine
