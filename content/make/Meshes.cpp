#include <cmath>

#include "content/make/Kinds.h"
#include "engine/render/Mesh.h"

namespace make {

namespace {

constexpr float Pi = 3.14159265f;
constexpr float Endless = 1e9f;  // bounds so large that the camera always sees them

// `vertexAt` makes a vertex from its place on the sheet, 0 to 1 each way.
engine::MeshData Grid(int columns, int rows, auto vertexAt) {
  engine::MeshData mesh;
  for (int row = 0; row <= rows; row++)
    for (int column = 0; column <= columns; column++)
      mesh.vertices.push_back(vertexAt(engine::Vec2(float(column) / float(columns), float(row) / float(rows))));
  const auto at = [&](int column, int row) { return std::uint32_t(row * (columns + 1) + column); };
  for (int row = 0; row < rows; row++) {
    for (int column = 0; column < columns; column++) {
      const std::uint32_t corners[] = {at(column, row), at(column, row + 1), at(column + 1, row + 1),
                                       at(column + 1, row)};
      for (const int corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(corners[corner]);
    }
  }
  return mesh;
}

std::string Sheet(int columns, int rows) {
  engine::MeshData mesh = Grid(columns, rows, [](engine::Vec2 uv) {
    return engine::Vertex{.position = {uv * 2.f - 1.f, 0}, .normal = {0, 0, -1}, .uv = uv};
  });
  mesh.bounds = {engine::Vec3(-Endless), engine::Vec3(Endless)};
  return mesh.ToBytes();
}

// A sphere of radius 1.
std::string Sphere(int columns, int rows) {
  engine::MeshData mesh = Grid(columns, rows, [](engine::Vec2 uv) {
    const float height = Pi * (uv.y - 0.5f), around = 2 * Pi * uv.x;
    const engine::Vec3 at(std::cos(height) * std::cos(around), std::sin(height), std::cos(height) * std::sin(around));
    return engine::Vertex{.position = at, .normal = at};
  });
  mesh.bounds = {engine::Vec3(-1), engine::Vec3(1)};
  return mesh.ToBytes();
}

}  // namespace

void MakeMeshes(Product& product) {
  product.Resource("Meshes/Screen.mesh", Sheet(1, 1));
  product.Resource("Meshes/Grid.mesh", Sheet(32, 18));
  product.Resource("Meshes/Sphere.mesh", Sphere(32, 16));
}

}  // namespace make
