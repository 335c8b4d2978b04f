// Shapes as maps use them: many times, and joined with the ground into one mesh.
#pragma once
#include <map>
#include <string>

#include "content/make/Shape.h"

namespace make {

void Append(const engine::MeshData& from, engine::MeshData& to);
engine::MeshData Placed(engine::MeshData shape, engine::Vec3 at, float degrees);  // turned about the vertical axis

// The shapes below shapes/props, each built once.
class PropShapes {
 public:
  PropShapes(const Catalogue& catalogue, Product& faults) : m_catalogue(catalogue), m_faults(faults) {}
  const Shape& Find(const std::string& name);

 private:
  const Catalogue& m_catalogue;
  Product& m_faults;
  std::map<std::string, Shape> m_shapes;
};

}  // namespace make
