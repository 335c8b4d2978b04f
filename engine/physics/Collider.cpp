#include "engine/physics/Collider.h"

#include "engine/assets/Record.h"
#include "engine/core/Log.h"
#include "engine/physics/Simulation.h"
#include "engine/physics/space/Space.h"

namespace engine {

Bounds Collider::WorldBounds() const {
  if (m_place < 0) return {Object().Position(), Object().Position()};
  return Space::Now().Of(*this).shape.WorldBounds();
}

void Collider::OnEnable() {
  Space::Current().Add(*this);
  Simulation::Current();
}

void Collider::OnDisable() { Space::Current().Remove(*this); }

ColliderForm BoxCollider::Form() const {
  static const std::shared_ptr<const Surface> cube(std::shared_ptr<void>(), &Surface::Cube());
  return {.surface = cube, .center = center, .size = size};
}

ColliderForm SphereCollider::Form() const { return {.center = center, .size = {radius, 0, radius}}; }

ColliderForm CapsuleCollider::Form() const { return {.center = center, .size = {radius, height, radius}}; }

ColliderForm MeshCollider::Form() const {
  static const auto nothing = std::make_shared<const Surface>(std::span<const Vec3>(), std::span<const int>());
  return {.surface = mesh && mesh->Prepared() ? mesh->Prepared() : nothing};
}

void TriangleMesh::OnLoad() {
  std::vector<int> sound = SoundTriangles(points, triangles);
  if (sound.size() != triangles.size()) {
    Log::Error("Collision mesh " + (path.empty() ? name : path) + ": " +
               std::to_string((triangles.size() - sound.size() + 2) / 3) + " triangles with wrong corners left out");
    triangles = std::move(sound);
  }
  m_surface = std::make_shared<const Surface>(points, triangles);
}

static const Registered<BoxCollider> box;
static const Registered<SphereCollider> sphere;
static const Registered<CapsuleCollider> capsule;
static const Registered<MeshCollider> meshCollider;
static const Registered<TriangleMesh> triangleMesh;

}  // namespace engine
