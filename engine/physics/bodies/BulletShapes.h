#pragma once
#include <btBulletDynamicsCommon.h>

#include <memory>

#include "engine/physics/space/Shape.h"

// Brings Bullet's headers along, so only sources that need them include this file.
namespace engine {

constexpr float SurfaceGap = 0.005f;  // things rest that far above a mesh

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(Quat q) { return {q.x, q.y, q.z, q.w}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

struct BulletShape {
  std::unique_ptr<btCollisionShape> shape;
  btTransform pose = btTransform::getIdentity();  // in the world
  Vec3 size{0};                                   // zero for a mesh, whose triangles stand in the world already
};

// Whether both have the same size, so that a moved obstacle can keep its old shape. Never true for meshes.
bool HaveSameSize(const BulletShape& a, const BulletShape& b);

// A mesh gives its triangles as they stand in the world, so it can't be a part of a simulated body. Its surface must
// live as long as the result.
BulletShape ToBullet(const Shape& shape);

}  // namespace engine
