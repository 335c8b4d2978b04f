/*
 * Finds where balls, capsules and boxes touch a mesh, and leaves other pairs to Bullet. Each solid
 * is seen as thick lines: a ball as a line without length, a capsule as its middle line, a box as
 * its edges with radius 0. ContactFinders picks LineContacts for such a pair; that asks the
 * surface for the triangles near each line and hands them to a Meeting, which adds contact points
 * to the pair's manifold. All of it happens in world coordinates.
 */
#include "engine/physics/bodies/LineContacts.h"

#include <BulletCollision/CollisionDispatch/btActivatingCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionShapes/btConcaveShape.h>

#include "engine/physics/bodies/BulletShapes.h"

namespace engine {
namespace {

struct ThickLine {
  Segment line;
  float radius = 0;
};

// Takes balls and capsules alone: whatever isn't a ball is read as a capsule, so boxes must not
// come here.
ThickLine LineOf(const btCollisionObjectWrapper& round) {
  const btTransform& pose = round.getWorldTransform();
  const btCollisionShape& shape = *round.getCollisionShape();
  if (shape.getShapeType() == SPHERE_SHAPE_PROXYTYPE) {
    const Vec3 centre = FromBullet(pose.getOrigin());
    return {{centre, centre}, static_cast<const btSphereShape&>(shape).getRadius()};
  }
  const auto& capsule = static_cast<const btCapsuleShape&>(shape);
  const btVector3 half = pose.getBasis().getColumn(capsule.getUpAxis()) * capsule.getHalfHeight();
  return {{FromBullet(pose.getOrigin() - half), FromBullet(pose.getOrigin() + half)}, capsule.getRadius()};
}

// Finds the contacts of a thick line, or of a box's edge, with one triangle after the other. A box's edge is pushed out
// to the side where the box has its centre.
class Meeting : public btTriangleCallback {
 public:
  Meeting(const ThickLine& line, const Vec3* boxCentre, float reach, bool isLineFirst, btManifoldResult& result)
      : m_line(line), m_boxCentre(boxCentre), m_reach(reach), m_isLineFirst(isLineFirst), m_result(result) {}

  void processTriangle(btVector3* corners, int, int) override {
    Triangle triangle{FromBullet(corners[0]), FromBullet(corners[1]), FromBullet(corners[2])};
    // Swapping two corners turns the normal round, so for a box it faces the centre whichever way
    // the triangle was wound.
    if (m_boxCentre && glm::dot(triangle.Normal(), *m_boxCentre - triangle.a) < 0) std::swap(triangle.b, triangle.c);
    const Segment& line = m_line.line;
    const Closest closest = ClosestOf(line, triangle);
    if (closest.squared > m_reach * m_reach) return;
    // Within 0.01 mm the line goes through the triangle or touches it, and the difference of the
    // two points gives no usable direction. Leave takes the triangle's normal instead.
    if (closest.squared < 1e-10f) return Leave(triangle);
    // A box's edge that is wholly behind the triangle has no contact with it.
    if (m_boxCentre && glm::dot(triangle.Normal(), closest.here - closest.there) < 0) return;
    Touch(closest.here, closest.there);
    // A line that lies on a face rests on both its ends.
    for (const Vec3 end : {line.from, line.to})
      if (end != closest.here) Touch(end, ClosestOn(triangle, end));
  }

 private:
  void Touch(Vec3 here, Vec3 there) {
    const float distance = glm::distance(here, there);
    if (distance < m_reach && distance > 1e-5f) Add((here - there) / distance, there, distance);
  }
  // If the line itself goes through the triangle, the end behind the triangle is pushed out.
  void Leave(const Triangle& triangle) {
    const Vec3 outside = triangle.Normal(), &from = m_line.line.from, &to = m_line.line.to;
    const Vec3 lower = glm::dot(outside, to - from) > 0 ? from : to;
    // Zero or negative: an end 3 cm behind the plane gives -0.03, and the contact goes to the
    // point of the plane right above that end.
    const float height = std::min(0.0f, glm::dot(outside, lower - triangle.a));
    Add(outside, lower - outside * height, height);
  }
  void Add(Vec3 outside, Vec3 there, float distance) {
    const float gap = distance - m_line.radius - SurfaceGap;
    if (m_isLineFirst) return m_result.addContactPoint(ToBullet(outside), ToBullet(there), gap);
    // Bullet wants the point on the second object and the normal from there to the first. Here the
    // line is second, so the normal turns round and the point moves from the surface to the line's
    // outside.
    m_result.addContactPoint(ToBullet(-outside), ToBullet(there + outside * gap), gap);
  }

  const ThickLine& m_line;
  const Vec3* m_boxCentre;
  float m_reach;
  bool m_isLineFirst;
  btManifoldResult& m_result;
};

// Keeps one manifold from its making to its end, so contact points can last from step to step.
class LineContacts : public btActivatingCollisionAlgorithm {
 public:
  LineContacts(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper& one,
               const btCollisionObjectWrapper& other)
      : btActivatingCollisionAlgorithm(info, &one, &other),
        m_manifold(m_dispatcher->getNewManifold(one.getCollisionObject(), other.getCollisionObject())),
        m_isLineFirst(!one.getCollisionShape()->isConcave()) {}
  ~LineContacts() override { m_dispatcher->releaseManifold(m_manifold); }

  void processCollision(const btCollisionObjectWrapper* one, const btCollisionObjectWrapper* other,
                        const btDispatcherInfo&, btManifoldResult* result) override {
    const btCollisionObjectWrapper &solid = m_isLineFirst ? *one : *other, &surface = m_isLineFirst ? *other : *one;
    // Must come first, as points are added to the manifold set here.
    result->setPersistentManifold(m_manifold);
    const auto meet = [&](const ThickLine& line, const Vec3* boxCentre) {
      // Bullet drops points whose gap is beyond its breaking threshold, so looking further would
      // be wasted.
      const float reach = line.radius + SurfaceGap + m_manifold->getContactBreakingThreshold();
      Meeting meeting(line, boxCentre, reach, m_isLineFirst, *result);
      const Vec3 low = glm::min(line.line.from, line.line.to), high = glm::max(line.line.from, line.line.to);
      static_cast<const btConcaveShape*>(surface.getCollisionShape())
          ->processAllTriangles(&meeting, ToBullet(low - reach), ToBullet(high + reach));
    };
    if (solid.getCollisionShape()->getShapeType() == BOX_SHAPE_PROXYTYPE) {
      const auto& box = static_cast<const btBoxShape&>(*solid.getCollisionShape());
      const btTransform& pose = solid.getWorldTransform();
      const Vec3 centre = FromBullet(pose.getOrigin());
      for (int i = 0; i < box.getNumEdges(); ++i) {
        btVector3 from, to;
        box.getEdge(i, from, to);
        meet({{FromBullet(pose * from), FromBullet(pose * to)}}, &centre);
      }
    } else {
      meet(LineOf(solid), nullptr);
    }
    // Drops the old points that no longer hold, after the new ones are in.
    result->refreshContactPoints();
  }
  btScalar calculateTimeOfImpact(btCollisionObject*, btCollisionObject*, const btDispatcherInfo&,
                                 btManifoldResult*) override {
    return 1;
  }
  void getAllContactManifolds(btManifoldArray& manifolds) override { manifolds.push_back(m_manifold); }

 private:
  btPersistentManifold* m_manifold;
  bool m_isLineFirst;
};

bool HasLines(int type) {
  return type == SPHERE_SHAPE_PROXYTYPE || type == CAPSULE_SHAPE_PROXYTYPE || type == BOX_SHAPE_PROXYTYPE;
}
bool IsSurface(int type) { return type == FAST_CONCAVE_MESH_PROXYTYPE; }

}  // namespace

btCollisionAlgorithmCreateFunc* ContactFinders::getCollisionAlgorithmCreateFunc(int one, int other) {
  // Bullet may give the two in either order; LineContacts notes which is the line.
  if ((HasLines(one) && IsSurface(other)) || (IsSurface(one) && HasLines(other))) return &m_lineFinder;
  return btDefaultCollisionConfiguration::getCollisionAlgorithmCreateFunc(one, other);
}

btCollisionAlgorithm* ContactFinders::LineFinder::CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                                           const btCollisionObjectWrapper* one,
                                                                           const btCollisionObjectWrapper* other) {
  // The memory comes from the dispatcher, which also takes it back, hence the placement new.
  return new (info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(LineContacts))) LineContacts(info, *one, *other);
}

}  // namespace engine
