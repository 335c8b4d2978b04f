/*
 * Runs whole scenes for some simulated seconds and checks where bodies end up, what they touch and
 * whether they come to rest. The fixture builds static boxes, and balls with a trigger around them
 * and a counter for both kinds of events. Single tests add triangle meshes, joints and nested
 * ragdolls. Expected values come from plain mechanics with a tolerance, and random throws have a
 * fixed seed so that a failure can be repeated.
 */
#include "engine/physics/Body.h"

#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

// Sits on the body's object and counts apart what the solid collider hits and what the trigger
// feels.
struct Witness : Component, TriggerEnter, CollisionEnter {
  int felt = 0, hits = 0;
  void OnTriggerEnter(Collider&) override { ++felt; }
  void OnCollisionEnter(Collider&) override { ++hits; }
};

class BodyTest : public testing::Test {
 protected:
  TestScene scene;
  BoxCollider& Box(Vec3 at, Vec3 size) {
    auto& box = scene.Add<BoxCollider>("Box");
    box.size = size;
    box.Object().SetPosition(at);
    return box;
  }
  // A ball inside of a trigger whose radius is 2 cm larger.
  Body& Ball(Vec3 at) {
    auto& body = scene.Add<Body>("Ball");
    body.Object().SetPosition(at);
    body.Object().Add<SphereCollider>().radius = 0.08f;
    // Not a part of the moving body, as triggers are left out there: the ball stays a single
    // shape, which Bullet sweeps.
    SceneObject& skin = SceneObject::Create("Skin", body.Object());
    skin.SetLocalPosition(Vec3{0});
    auto& sphere = skin.Add<SphereCollider>();
    sphere.radius = 0.1f;
    sphere.trigger = true;
    body.Object().Add<Witness>();
    return body;
  }
};

TEST_F(BodyTest, HearsOnceOfWhatItLiesOn) {
  Box({0, -0.5f, 0}, {10, 1, 10});
  const Body& ball = Ball({0, 0.08f, 0});
  scene.Run(2);
  EXPECT_EQ(ball.Object().Find<Witness>()->hits, 1);
}

TEST_F(BodyTest, FastBallsDontPassWalls) {
  Box({-20.5f, 0, 6}, {40, 60, 0.2f});
  TriangleMesh mesh;  // the other half of the wall
  mesh.points = {{-0.5f, -30, 5.9f}, {-0.5f, 30, 5.9f}, {40, -30, 5.9f}, {40, 30, 5.9f}};
  mesh.triangles = {0, 1, 2, 2, 1, 3};
  mesh.OnLoad();
  scene.Add<MeshCollider>("Mesh").mesh = mesh;
  std::vector<Body*> balls;
  for (int i = 0; i < 100; ++i) {
    // Whole-number division makes a grid of 10 by 10, 2 m apart: the columns at x = -10 to -2 meet
    // the box, those at 0 to 8 the mesh. The shift in z lets them reach the wall at different
    // points within a step.
    balls.push_back(&Ball({i % 10 * 2 - 10, i / 10 * 2 - 10, i * 0.01f}));
    // At 60 steps a second, 60 m/s is 1 m a step, five times the wall's thickness.
    balls.back()->SetVelocity({0, 0, i % 2 ? 60 : 12});
  }
  scene.Run(1);
  int passed = 0, felt = 0, hits = 0;
  for (const Body* ball : balls) {
    passed += ball->Object().Position().z > 5.9f;
    felt += ball->Object().Find<Witness>()->felt > 0;
    hits += ball->Object().Find<Witness>()->hits > 0;
  }
  EXPECT_EQ(passed, 0);
  EXPECT_EQ(felt, 100);
  EXPECT_EQ(hits, 100);
}

// Shells and pistols skid and tumble: over a box on the left, over triangles on the right.
TEST_F(BodyTest, ThinBoxesDontSinkIntoFloors) {
  Box({-110, -0.5f, 0}, {220, 1, 400});
  TriangleMesh mesh;
  for (float x = 0; x < 220; x += 20)
    for (float z = -200; z < 200; z += 20) {
      // Each tile brings four points of its own: with three tiles before it, `first` is 12 and the
      // triangles are 12, 13, 14 and 14, 13, 15.
      const auto first = std::uint32_t(mesh.points.size());
      mesh.points.insert(mesh.points.end(), {{x, 0, z}, {x, 0, z + 20}, {x + 20, 0, z}, {x + 20, 0, z + 20}});
      for (const int corner : {0, 1, 2, 2, 1, 3}) mesh.triangles.push_back(first + corner);
    }
  mesh.OnLoad();
  scene.Add<MeshCollider>("Mesh").mesh = mesh;
  Random random(7);
  std::vector<Body*> thrown;
  for (int i = 0; i < 200; ++i) {
    auto& body = scene.Add<Body>("Thrown");
    // Sides alternate, with 2 m between neighbours: i = 0 starts at x = -2, 1 at 2, 199 at 200.
    // The size changes after every second throw, so both floors get the same.
    body.Object().SetPosition({(i % 2 ? 2 : -2) * (i / 2 + 1), 1.5f, -100});
    body.Object().Add<BoxCollider>().size = i % 4 < 2 ? Vec3(0.08f, 0.08f, 0.24f) : Vec3(0.05f, 0.14f, 0.2f);
    const float down = glm::radians(5 + 72 * i / 199.0f);
    const Vec3 towards(0, -std::sin(down), std::cos(down));
    body.Object().SetRotation(LookRotation(towards));
    body.SetVelocity(towards * random.Between(15, 40));
    body.AddTurnImpulse({0.05f, 0, 0});
    thrown.push_back(&body);
  }
  scene.Run(4);
  for (std::size_t i = 0; i < thrown.size(); ++i) EXPECT_GT(thrown[i]->Object().Position().y, 0) << "thrown as " << i;
}

TEST_F(BodyTest, IsMovedByForcesUntilItIsKinematic) {
  Body& ball = Ball({0, 100, 0});
  ball.mass = 2;
  ball.useGravity = false;
  // 120 N on 2 kg are 60 m/s per second, which makes 1 m/s in a sixtieth of a second.
  ball.AddForce({120, 0, 0});
  scene.Frames();
  EXPECT_NEAR(ball.Velocity().x, 1, 1e-3f);
  ball.AddImpulse({2, 0, 0});
  EXPECT_NEAR(ball.Velocity().x, 2, 1e-3f);
  ball.SetVelocity({0, INFINITY, 0});
  EXPECT_EQ(scene.Log(), "Error: Body.SetVelocity on Ball: a vector that isn't finite\n");
  scene.Run(1);
  EXPECT_NEAR(ball.Object().Position().x, 2, 0.03f);
  ball.Object().SetPosition({0, 50, 0});
  scene.Run(0.5);
  EXPECT_NEAR(ball.Object().Position().x, 1, 0.03f);
  EXPECT_NEAR(ball.Object().Position().y, 50, 1e-3f);
  ball.kinematic = true;
  scene.Run(0.5);
  EXPECT_NEAR(ball.Object().Position().x, 1, 0.03f);
  ball.kinematic = false;
  ball.useGravity = true;
  // The old 2 m/s are gone, so x stays; the fall takes about 9.8 / 2 = 4.9 m in this second.
  scene.Run(1);
  EXPECT_NEAR(ball.Object().Position().y, 45, 0.2f);
  EXPECT_NEAR(ball.Object().Position().x, 1, 0.03f);
  ball.Object().SetActive(false);
  ball.Object().SetActive(true);
  EXPECT_EQ(ball.Velocity(), Vec3(0)) << "who throws it next begins anew";
}

TEST_F(BodyTest, BouncesAndSlidesAsItIsMade) {
  Box({0, -0.5f, 0}, {100, 1, 100});
  const auto highestAfterFall = [&](float bounce) {
    Body& ball = Ball({0, 1, 0});
    ball.bounce = bounce;
    // The fall of 1 - 0.08 = 0.92 m takes about 0.43 s; measured earlier, the height of the drop
    // itself would count.
    scene.Run(0.5);
    float highest = 0;
    for (int i = 0; i < 60; ++i, scene.Frames()) highest = std::max(highest, ball.Object().Position().y);
    ball.Object().DestroyNow();
    return highest;
  };
  EXPECT_GT(highestAfterFall(0.8f), highestAfterFall(0) + 0.2f);
  const auto wayOf = [&](float friction) {
    BoxCollider& box = Box({0, 0.25f, 0}, Vec3(0.5f));
    Body& body = box.Object().Add<Body>();
    body.friction = friction;
    body.SetVelocity({4, 0, 0});
    scene.Run(2);
    const float way = box.Object().Position().x;
    box.Object().DestroyNow();
    return way;
  };
  EXPECT_GT(wayOf(0), 2 * wayOf(1));
}

// A slow client, a fast one, and one whose pace changes on the way.
TEST_F(BodyTest, FliesTheSameWayWhateverTheFrameRate) {
  const std::vector<std::vector<int>> paces{{30}, {144}, {30, 144, 60}};
  for (const std::vector<int>& rates : paces) {
    Body& ball = Ball({0, 100, 0});
    ball.SetVelocity({10, 5, 0});
    for (const int rate : rates) {
      Clock::SetStepLength(1 / float(rate));
      // Each pace flies for 2 s in total: three rates share them as 20, 96 and 40 frames, two
      // thirds of a second each.
      for (std::size_t frame = 0; frame < 2 * rate / rates.size(); ++frame) Engine::Current().Step(1.0 / rate);
    }
    const Vec3 expected(20, 100 + 5 * 2 + Physics::Gravity().y * 2 * 2 / 2, 0);
    EXPECT_NEAR(glm::distance(ball.Object().Position(), expected), 0, 0.01f) << rates.size() << " from " << rates[0];
    ball.Object().DestroyNow();
  }
}

TEST_F(BodyTest, WakesWhenItsGroundGoes) {
  BoxCollider& ground = Box({0, 0, 0}, {4, 1, 4});
  Body& ball = Ball({0, 1, 0});
  // Long enough to fall asleep on the box, at 0.5 + 0.08 = 0.58; only a sleeper shows that the
  // loss of its ground wakes it.
  scene.Run(5);
  EXPECT_NEAR(ball.Object().Position().y, 0.58f, 0.01f);
  ground.Enable(false);
  scene.Run(1);
  EXPECT_LT(ball.Object().Position().y, -2);
}

TEST_F(BodyTest, OthersMoveWhereSomethingHasJustGone) {
  Box({0, 0, 0}, {4, 1, 4});
  // A body that isn't kinematic has to be there, or Step would return before it looks at any
  // collider.
  Ball({0, 1, 0});
  Body& mover = Ball({1, 1, 0});
  mover.kinematic = true;
  BoxCollider& wall = Box({1.2f, 1, 0}, {0.2f, 1, 1});
  scene.Run(0.5);
  wall.Object().DestroyNow();
  // Into the place of the wall that goes in the same step. The mover's obstacle looks for sleepers
  // to wake while the wall's is still in Bullet's world, since obstacles that have gone are
  // removed last.
  mover.Object().SetPosition({1.1f, 1, 0});
  scene.Run(0.5);
  EXPECT_EQ(scene.Errors(), "");
}

// Bends joints as elbows and knees do: only one way.
TEST_F(BodyTest, JointsBendTheirOwnWayOnly) {
  for (const bool bendsDown : {true, false}) {
    SceneObject& arm = SceneObject::Create("Arm");
    // Were the object active, the joint would be created before `to` is set, and it would take no
    // resting pose.
    arm.SetActive(false);
    Body& post = SceneObject::Create("Post", arm).Add<Body>();
    post.kinematic = true;
    SceneObject& limb = SceneObject::Create("Limb", arm);
    limb.SetPosition({0.5f, 0, 0});
    limb.Add<BoxCollider>().size = {1, 0.1f, 0.1f};
    limb.Add<Body>().mass = 10;
    Joint& joint = limb.Add<Joint>();
    joint.to = post;
    joint.anchor = {-0.5f, 0, 0};
    joint.axis = {1, 0, 0};
    joint.twist = 0;
    // The limb sticks out along x, the twist axis. Gravity turns it about z, which `sideSwing`
    // limits: at 60 degrees its middle drops by 0.5 * sin(60) = 0.43. `swing`, about y, lets it
    // move only level.
    joint.swing = bendsDown ? 0 : 60;
    joint.sideSwing = bendsDown ? 60 : 0;
    arm.SetActive(true);
    scene.Run(1);
    EXPECT_EQ(limb.Position().y < -0.2f, bendsDown) << limb.Position().y;
    arm.DestroyNow();
  }
}

struct Bone {
  const char* name;
  // Index in Skeleton, -1 for none; parents come before their children because Ragdoll looks them
  // up among the bodies already made.
  int parent;
  Vec3 at, along;
  float length, radius, mass, twist, swing, sideSwing;
};
constexpr Bone Skeleton[] = {
    {"Pelvis", -1, {0, 1, 0}, {1, 0, 0}, 0.46f, 0.13f, 12, 0, 0, 0},
    {"Chest", 0, {0, 1.3f, 0}, {0, 1, 0}, 0.55f, 0.15f, 20, 20, 25, 25},
    {"Head", 1, {0, 1.7f, 0}, {0, 1, 0}, 0.27f, 0.11f, 5, 30, 30, 30},
    {"ArmL", 1, {-0.35f, 1.45f, 0}, {1, 0, 0}, 0.3f, 0.05f, 2.5f, 30, 70, 70},
    {"HandL", 3, {-0.65f, 1.45f, 0}, {1, 0, 0}, 0.3f, 0.045f, 1.8f, 5, 70, 5},
    {"ArmR", 1, {0.35f, 1.45f, 0}, {1, 0, 0}, 0.3f, 0.05f, 2.5f, 30, 70, 70},
    {"HandR", 5, {0.65f, 1.45f, 0}, {1, 0, 0}, 0.3f, 0.045f, 1.8f, 5, 70, 5},
    {"ThighL", 0, {-0.1f, 0.7f, 0}, {0, 1, 0}, 0.44f, 0.08f, 8, 10, 60, 30},
    {"ShinL", 7, {-0.1f, 0.28f, 0}, {0, 1, 0}, 0.42f, 0.06f, 4, 5, 60, 5},
    {"ThighR", 0, {0.1f, 0.7f, 0}, {0, 1, 0}, 0.44f, 0.08f, 8, 10, 60, 30},
    {"ShinR", 9, {0.1f, 0.28f, 0}, {0, 1, 0}, 0.42f, 0.06f, 4, 5, 60, 5},
};

// Nested like the bones of a skin: whoever places one body moves all below it.
std::vector<Body*> Ragdoll(Vec3 at) {
  std::vector<Body*> bodies;
  SceneObject& top = SceneObject::Create("Ragdoll");
  top.SetActive(false);
  for (const Bone& bone : Skeleton) {
    SceneObject& object = SceneObject::Create(bone.name, bone.parent < 0 ? top : bodies[bone.parent]->Object());
    object.SetPosition(at + bone.at);
    // A capsule stands along y; so does the joint's axis by default, which therefore follows the
    // limb.
    if (bone.along.x > 0) object.SetRotation(FromEuler({0, 0, 90}));
    auto& capsule = object.Add<CapsuleCollider>();
    capsule.radius = bone.radius;
    capsule.height = bone.length;
    auto& body = object.Add<Body>();
    body.mass = bone.mass;
    body.turnDrag = 0.5f;
    if (bone.parent >= 0) {
      auto& joint = object.Add<Joint>();
      joint.to = bodies[bone.parent];
      // Halfway between the two middles: chest at 1.3 and head at 1.7 meet at 1.5.
      joint.anchor = object.ToLocal(at + (bone.at + Skeleton[bone.parent].at) * 0.5f);
      joint.twist = bone.twist;
      joint.swing = bone.swing;
      joint.sideSwing = bone.sideSwing;
    }
    bodies.push_back(&body);
  }
  top.SetActive(true);
  return bodies;
}

TEST_F(BodyTest, RagdollsComeToRestInOnePiece) {
  struct Tie {
    Ref<Joint> joint;
    Vec3 onOther;  // the joint's place in the other body's space
    Quat rest;
    Quat Turn() const { return glm::inverse(joint->to->Object().Rotation()) * joint->Object().Rotation(); }
    // A quaternion and its negative are the same turn, hence abs; min keeps rounding above 1 from
    // making acos return NaN.
    float DegreesBent() const { return glm::degrees(2 * std::acos(std::min(1.0f, std::abs(glm::dot(rest, Turn()))))); }
  };
  Box({0, -0.5f, 0}, {100, 1, 100});
  Random random(4);
  std::vector<Body*> bodies;
  std::vector<Tie> ties;
  for (int i = 0; i < 10; ++i) {
    Box({i * 8 - 39.6f, 0.1f, 1}, {1, 0.4f, 1});
    const std::vector<Body*> one = Ragdoll({i * 8 - 40, 0.3f, 0});
    one[1 + i % 2]->AddImpulse({random.Between(-120, 120), random.Between(-40, 40), random.Between(-120, 120)});
    bodies.insert(bodies.end(), one.begin(), one.end());
  }
  for (const Body* body : bodies)
    if (const Ref<Joint> joint = body->Object().Find<Joint>()) {
      ties.push_back({joint, joint->to->Object().ToLocal(body->Object().ToWorld(joint->anchor))});
      ties.back().rest = ties.back().Turn();
    }

  scene.Run(5);
  float speed = 0, gap = 0, tooFar = 0, lowest = 1;
  for (const Body* body : bodies) {
    speed = std::max(speed, glm::length(body->Velocity()));
    lowest = std::min(lowest, body->Object().Position().y);
  }
  for (const Tie& tie : ties) {
    const Joint& joint = *tie.joint;
    gap = std::max(gap, glm::distance(joint.Object().ToWorld(joint.anchor), joint.to->Object().ToWorld(tie.onOther)));
    // Three turns together bend at most by the sum of their angles, so that sum is the limit.
    tooFar = std::max(tooFar, tie.DegreesBent() - joint.twist - joint.swing - joint.sideSwing);
  }
  EXPECT_LT(speed, 0.01f);
  EXPECT_LT(gap, 0.01f);
  EXPECT_LT(tooFar, 1);
  // The thinnest limbs have a radius of 0.045, so a middle below 0.03 would have sunk in.
  EXPECT_GT(lowest, 0.03f);
  EXPECT_LT(bodies[2]->Object().Position().y, 0.8f) << "the head has come down";
}

}  // namespace
}  // namespace engine
