// Light that never changes, stored in a map's vertices: it costs nothing when the map is drawn.
#pragma once
#include <vector>

#include "content/make/Plan.h"
#include "engine/render/Mesh.h"

namespace make {

class MapLight {
 public:
  MapLight(const Plan& plan, engine::Vec2 sun, std::vector<engine::Vec3> lamps)
      : m_plan(plan), m_sun(sun), m_lamps(std::move(lamps)) {}

  // Lets what lies around a lamp glow warmly, and stores in each vertex how much of the sun the map hides there.
  // Shaders use that beyond the shadow map.
  void ShineOn(engine::MeshData&) const;

  // Splits a mesh into what the sun may reach and what it never reaches. Each face gets vertices of its own, with its
  // normal.
  std::pair<engine::MeshData, engine::MeshData> Divide(const engine::MeshData&) const;

 private:
  bool IsShaded(engine::Vec3 a, engine::Vec3 b, engine::Vec3 c) const;

  const Plan& m_plan;
  engine::Vec2 m_sun;
  std::vector<engine::Vec3> m_lamps;
};

}  // namespace make
