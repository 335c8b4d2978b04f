#include "engine/physics/Physics.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>
#include <gtest/gtest.h>

#include "engine/assets/Record.h"
#include "engine/core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsSettings.h"
#include "engine/physics/bodies/BulletShapes.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

constexpr float Hair = 2e-3f;

// A cube of triangles with sides of length 1.
TriangleMesh& CubeMesh(TriangleMesh& mesh) {
  for (const Triangle& t : Surface::Cube().Triangles()) {
    for (Vec3 corner : {t.a, t.b, t.c}) {
      mesh.triangles.push_back(int(mesh.points.size()));
      mesh.points.push_back(corner);
    }
  }
  mesh.OnLoad();
  return mesh;
}

// How deep a point lies in a shape around the origin; below 0: outside. Only the sign is exact.
struct Depths {
  Vec3 scale;
  float Box(Vec3 p) const {
    const Vec3 rest = (0.5f - glm::abs(p)) * scale;
    return std::min({rest.x, rest.y, rest.z});
  }
  float Round(Vec3 p, float radius, float height) const {
    p *= scale;
    const float half = std::max(0.0f, height * scale.y / 2 - radius);
    return radius - glm::length(p - Vec3(0, glm::clamp(p.y, -half, half), 0));
  }
};

class PhysicsTest : public testing::Test {
 protected:
  TestScene scene;
  Random random{7};

  Vec3 In(float size) {
    return {random.Between(-size, size), random.Between(-size, size), random.Between(-size, size)};
  }
  void Place(Component& component, Vec3 scale) {
    component.Object().SetPosition(In(3));
    component.Object().SetRotation(FromEuler(In(180)));
    component.Object().SetLocalScale(scale);
  }
};

// Casts are compared with walking along the ray in small steps.
TEST_F(PhysicsTest, RaysHitEveryShapeWhereItBegins) {
  TriangleMesh mesh;
  auto& cube = scene.Add<MeshCollider>();
  cube.mesh = CubeMesh(mesh);
  auto& box = scene.Add<BoxCollider>();
  auto& sphere = scene.Add<SphereCollider>();
  auto& capsule = scene.Add<CapsuleCollider>();
  const auto depth = [&](const Component& shape, Vec3 world) {
    const Vec3 p = shape.Object().ToLocal(world), scale = shape.Object().LocalScale();
    if (&shape == &sphere) return Depths{scale}.Round(p, 0.5f * std::max({scale.x, scale.y, scale.z}), 0);
    if (&shape == &capsule) return Depths{scale}.Round(p, 0.5f * std::max(scale.x, scale.z), 2);
    return Depths{scale}.Box(p);
  };
  for (Collider* shape : {(Collider*)&cube, (Collider*)&box, (Collider*)&sphere, (Collider*)&capsule}) {
    for (Collider* other : {(Collider*)&cube, (Collider*)&box, (Collider*)&sphere, (Collider*)&capsule})
      other->Enable(other == shape);
    int hits = 0, wrong = 0;
    for (int i = 0; i < 2500; ++i) {
      Place(*shape, {random.Between(0.2f, 3), random.Between(0.2f, 3), random.Between(0.2f, 3)});
      const Vec3 origin = In(6);
      const Ray ray{origin, shape->Object().Position() + In(1) - origin};
      const Vec3 direction = glm::normalize(ray.direction);
      if (depth(*shape, ray.origin) > -Hair) continue;
      const std::optional<RayHit> hit = Physics::Cast(ray, 12);
      const float end = hit ? hit->distance - Hair : 12;
      for (float at = 0; at < end; at += 0.01f) wrong += depth(*shape, ray.origin + direction * at) > Hair;
      if (!hit) continue;
      ++hits;
      wrong += std::abs(depth(*shape, hit->point)) > Hair;
      wrong += glm::dot(hit->normal, direction) > 0 || depth(*shape, hit->point + hit->normal * 0.01f) > 0;
    }
    EXPECT_GT(hits, 500) << NameOf(*shape);
    EXPECT_EQ(wrong, 0) << NameOf(*shape);
  }
}

TEST_F(PhysicsTest, RaysStraightDownHitEveryCornerOfAGrid) {
  constexpr int size = 60;
  TriangleMesh mesh;  // hills, and a plain between them
  for (int z = 0; z <= size; ++z)
    for (int x = 0; x <= size; ++x)
      mesh.points.emplace_back(x * 0.7f, std::max(0.0f, std::sin(x * 0.3f) * std::cos(z * 0.4f)), z * 0.7f);
  for (int z = 0; z < size; ++z)
    for (int x = 0; x < size; ++x) {
      const int a = z * (size + 1) + x, b = a + size + 1;
      for (int corner : {a, b, a + 1, a + 1, b, b + 1}) mesh.triangles.push_back(corner);
    }
  mesh.OnLoad();
  scene.Add<MeshCollider>().mesh = mesh;
  int missed = 0;
  for (int z = 1; z < size; ++z)
    for (int x = 1; x < size; ++x) {
      const Vec3 corner = mesh.points[z * (size + 1) + x];
      for (const float height : {5.0f, 500.0f}) {
        const std::optional<RayHit> hit = Physics::Cast({corner + Vec3(0, height, 0), {0, -1, 0}});
        missed += !hit || std::abs(hit->distance - height) > 1e-3f;
      }
    }
  EXPECT_EQ(missed, 0);
  EXPECT_FALSE(Physics::Cast({{20, -5, 20}, {0, 1, 0}})) << "from behind";
}

TEST_F(PhysicsTest, RaysHitABallInItsVeryMiddle) {
  auto& ball = scene.Add<SphereCollider>();
  ball.radius = 0.16f;
  scene.Frames();
  for (int degrees = 0; degrees < 360; ++degrees) {
    const Vec3 way = FromEuler({static_cast<float>(degrees), 37, 0}) * Vec3(0, 0, 1);
    const auto hit = Physics::Cast({way * -10.0f, way});
    ASSERT_TRUE(hit) << degrees;
    EXPECT_NEAR(hit->distance, 9.84f, 1e-4f);
  }
}

TEST_F(PhysicsTest, AnswersHoldForThisMoment) {
  auto& near = scene.Add<BoxCollider>("near");
  auto& far = scene.Add<SphereCollider>("far");
  near.Object().SetPosition({0, 0, 5});
  far.Object().SetPosition({0, 0, 10});
  const Ray ahead{{0, 0, 0}, {0, 0, 0.001f}};
  const auto seen = [&](LayerMask layers = Physics::CastLayers(), Triggers triggers = Triggers::Ignore) {
    std::string names;
    for (const RayHit& hit : Physics::CastAll(ahead, Physics::Endless, layers, triggers))
      names += hit.Object().name + " ";
    const std::optional<RayHit> first = Physics::Cast(ahead, Physics::Endless, layers, triggers);
    EXPECT_EQ(first ? first->Object().name + " " : "", names.substr(0, names.find(' ') + 1));
    return names;
  };
  EXPECT_EQ(seen(), "near far ");
  far.Object().SetPosition({0, 0, 3});
  EXPECT_EQ(seen(), "far near ");
  far.Object().layer = 3;
  EXPECT_EQ(seen({1u << 3}), "far ");
  near.trigger = true;
  EXPECT_EQ(seen(), "far ");
  EXPECT_EQ(seen(Physics::AllLayers, Triggers::Report), "far near ");
  far.Object().SetPosition({0, 0, 0.2f});
  EXPECT_EQ(seen(), "") << "a ray doesn't report what it starts in";
  EXPECT_EQ(Physics::Overlap({0, 0, 0.2f}, 0.1f).size(), 1u);
  far.Object().SetActive(false);
  EXPECT_EQ(Physics::Overlap({0, 0, 0.2f}, 0.1f).size(), 0u);
  near.trigger = false;
  for (int i = 0; i < 100; ++i) scene.Add<BoxCollider>().Object().SetPosition({i, 50, 0});
  EXPECT_EQ(seen(), "near ");
  EXPECT_TRUE(Physics::CastLine({0, 0, 0}, {0, 0, 4.6f}));
  EXPECT_FALSE(Physics::CastLine({0, 0, 0}, {0, 0, 4.4f}));
  near.Object().SetPosition({20, 0, 5});
  EXPECT_TRUE(Physics::CastLine({20, 0, 0}, {20, 0, 9})) << "it is hit where it is now, among many too";
  near.Object().DestroyNow();
  EXPECT_EQ(seen(), "");
}

TEST_F(PhysicsTest, BadNumbersHitNothing) {
  scene.Add<BoxCollider>().Object().SetPosition({0, 0, 5});
  for (const Ray& ray : {Ray{{0, 0, 0}, {0, 0, 0}}, Ray{{0, 0, NAN}, {0, 0, 1}}, Ray{{0, 0, 0}, {0, INFINITY, 1}}})
    EXPECT_FALSE(Physics::Cast(ray));
  EXPECT_FALSE(Physics::Cast({{0, 0, 0}, {0, 0, 1}}, NAN));
  EXPECT_TRUE(Physics::Overlap({NAN, 0, 0}, 1).empty());

  TriangleMesh mesh;
  mesh.name = "Broken";
  mesh.points = {{0, 0, 0}, {0, 0, 2}, {2, 0, 0}, {NAN, 0, 0}};
  mesh.triangles = {0, 1, 2, 0, 1, 4, 0, 1, -1, 0, 1, 3, 1};
  mesh.OnLoad();
  EXPECT_EQ(scene.Log(), "Error: Collision mesh Broken: 4 triangles with wrong corners left out\n");
  scene.Add<MeshCollider>().mesh = mesh;
  EXPECT_TRUE(Physics::Cast({{0.5f, 1, 0.5f}, {0, -1, 0}}));
}

TEST(PhysicsSettingsTest, SayWhoMeetsWhom) {
  TestScene::Put("project.json",
                 R"({"scenes": ["Test"], "layers": ["Default", "Player", "Enemy", "Level", "Ignore Raycast"]})");
  TestScene::Put("Engine/Physics.asset", R"({"PhysicsSettings": {"gravity": [0, -5, 0], "walkable": ["Level"],
      "agent": {"slope": 30}, "meet": [["Player Enemy", "Player Level"], ["Default", "Enemy"]]}})");
  TestScene scene;
  std::string meetings;
  for (int a = 0; a < 5; ++a)
    for (int b = a; b < 5; ++b)
      if (Physics::DoLayersMeet(a, b)) meetings += std::to_string(a) + std::to_string(b) + " ";
  EXPECT_EQ(meetings, "02 11 12 13 23 ");
  EXPECT_EQ(Physics::Gravity(), Vec3(0, -5, 0));
  EXPECT_EQ(Physics::CastLayers(), LayerMask{~(1u << 4)});
  EXPECT_EQ(PhysicsSettings::Current()->walkable, LayerMask{1u << 3});
  EXPECT_EQ(PhysicsSettings::Current()->agent.slope, 30);
  EXPECT_EQ(scene.Log(), "");
}

// How far two convex shapes are apart, as Bullet measures it.
float Apart(const Shape& a, const Shape& b) {
  const BulletShape one = ToBullet(a), other = ToBullet(b);
  btVoronoiSimplexSolver simplex;
  btGjkEpaPenetrationDepthSolver depth;
  const auto convex = [](const BulletShape& shape) { return static_cast<const btConvexShape*>(shape.shape.get()); };
  btGjkPairDetector detector(convex(one), convex(other), &simplex, &depth);
  btGjkPairDetector::ClosestPointInput input;
  input.m_transformA = one.pose;
  input.m_transformB = other.pose;
  btPointCollector result;
  detector.getClosestPoints(input, result, nullptr);
  return result.m_hasResult ? result.m_distance : 1e9f;
}

TEST_F(PhysicsTest, ShapesTouchWhenBulletSaysSo) {
  int touching = 0, apart = 0, wrong = 0;
  const auto shape = [&] {
    if (random.Below(2)) return Shape({In(1.5f), In(1.5f)}, random.Between(0.1f, 0.8f));
    Mat4 pose = glm::mat4_cast(FromEuler(In(180)));
    for (int axis = 0; axis < 3; ++axis) pose[axis] *= random.Between(0.2f, 2);
    pose[3] = Vec4(In(1.5f), 1);
    return Shape(Surface::Cube(), pose);
  };
  for (int i = 0; i < 20000; ++i) {
    const Shape one = shape(), other = shape();
    const float distance = Apart(one, other);
    if (std::abs(distance) < 0.03f) continue;  // too close to tell: Bullet's boxes have round corners
    (distance < 0 ? touching : apart)++;
    wrong += one.Touches(other) != (distance < 0) || other.Touches(one) != (distance < 0);
  }
  EXPECT_GT(std::min(touching, apart), 2000);
  EXPECT_EQ(wrong, 0);
}

// Positions come from other players, so they may be absurd.
TEST_F(PhysicsTest, WhatIsAbsurdlyFarAwayHarmsNobody) {
  scene.Add<BoxCollider>().Object().SetPosition({0, 0, 5});
  for (int i = 0; i < 20; ++i) {
    scene.Add<BoxCollider>().Object().SetPosition({3e38f, 0, float(i)});
    scene.Add<BoxCollider>().Object().SetPosition({-5, 0, float(i)});
    EXPECT_TRUE(Physics::Cast({{0, 0, 0}, {0, 0, 1}}, 10));
  }
}

}  // namespace
}  // namespace engine
