/*
 * Makes Bullet shapes from the engine's. A round shape becomes a ball or a capsule and a box
 * becomes a box, each built around its own centre, with its place kept apart in the pose. A mesh
 * isn't copied: SurfaceShape asks it for triangles whenever Bullet looks at a region, and they
 * come in world coordinates, so its pose stays the identity and its size zero.
 */
#include "engine/physics/bodies/BulletShapes.h"

#include <BulletCollision/CollisionShapes/btConcaveShape.h>

namespace engine {
namespace {

class SurfaceShape : public btConcaveShape {
 public:
  explicit SurfaceShape(const Shape& shape) : m_shape(shape) {
    m_shapeType = FAST_CONCAVE_MESH_PROXYTYPE;  // Bullet takes its CUSTOM_CONCAVE_SHAPE_TYPE for a distance field
    setMargin(SurfaceGap);
  }

  void processAllTriangles(btTriangleCallback* callback, const btVector3& min, const btVector3& max) const override {
    int index = 0;
    m_shape.TrianglesNear({FromBullet(min), FromBullet(max)}, [&](const Triangle& triangle) {
      btVector3 corners[] = {ToBullet(triangle.a), ToBullet(triangle.b), ToBullet(triangle.c)};
      callback->processTriangle(corners, 0, index++);
      return true;
    });
  }

  // The transform is ignored, since the bounds are in the world already.
  void getAabb(const btTransform&, btVector3& min, btVector3& max) const override {
    min = ToBullet(m_shape.WorldBounds().min);
    max = ToBullet(m_shape.WorldBounds().max);
  }

  void setLocalScaling(const btVector3&) override {}
  const btVector3& getLocalScaling() const override { return m_scaling; }
  void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
  const char* getName() const override { return "Surface"; }

 private:
  Shape m_shape;
  btVector3 m_scaling{1, 1, 1};
};

BulletShape Box(const glm::mat4x3& toWorld) {
  BulletShape box;
  glm::mat3 axes(toWorld);
  // The columns' lengths are the box's edges: a column (0, 3, 0) gives size 3 and the axis (0, 1,
  // 0).
  for (int i = 0; i < 3; ++i) box.size[i] = glm::length(axes[i]);
  for (int i = 0; i < 3; ++i) axes[i] /= box.size[i];
  // A quaternion can't mirror. A box looks the same with one axis turned round, so that makes a
  // rotation of it.
  if (glm::determinant(axes) < 0) axes[0] = -axes[0];
  box.shape = std::make_unique<btBoxShape>(ToBullet(box.size * 0.5f));
  box.pose = btTransform(ToBullet(glm::normalize(glm::quat_cast(axes))), ToBullet(toWorld[3]));
  return box;
}

BulletShape Round(const Segment& line, float radius) {
  BulletShape round;
  const Vec3 along = line.to - line.from;
  const float length = glm::length(along);
  round.size = {radius, length, radius};
  round.pose.setOrigin(ToBullet((line.from + line.to) * 0.5f));
  // Too short to give a direction; dividing by its length could fail.
  if (length < 1e-4f) {
    round.shape = std::make_unique<btSphereShape>(radius);
    return round;
  }
  round.shape = std::make_unique<btCapsuleShape>(radius, length);
  round.pose.setRotation(shortestArcQuat({0, 1, 0}, ToBullet(along / length)));
  return round;
}

}  // namespace

bool HaveSameSize(const BulletShape& a, const BulletShape& b) {
  return a.size != Vec3{0} && glm::all(glm::lessThan(glm::abs(a.size - b.size), Vec3(1e-4f)));
}

BulletShape ToBullet(const Shape& shape) {
  if (shape.IsRound()) return Round(shape.Line(), shape.Radius());
  if (shape.IsBox()) return Box(shape.ToWorld());
  return {std::make_unique<SurfaceShape>(shape)};
}

}  // namespace engine
