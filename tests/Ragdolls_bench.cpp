// ./bench ragdolls: what dead bodies cost. Twelve people die at once among the crates of the map Foundry. Prints what
// their bodies add to a frame, in each half second until they lie still.
#include <array>
#include <cstdio>
#include <ctime>

#include "engine/assets/Asset.h"
#include "engine/core/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/testing/TestScene.h"
#include "game/presentation/ragdoll/RagdollSkeleton.h"

namespace {

using namespace engine;
using game::RagdollSkeleton;
using People = std::vector<Ref<RagdollSkeleton>>;

constexpr int Dead = 12, Rounds = 10, HalfSeconds = 10, FramesInOne = 30;

double MillisecondsAFrame(TestScene& scene) {
  const std::clock_t start = std::clock();
  scene.Frames(FramesInOne);
  return 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC / FramesInOne;
}

// A place on the ground where somebody can stand.
Vec3 SomewhereToStand(Random& random) {
  while (true) {
    const Vec3 above(random.Between(-20, 20), 4, random.Between(-16, 16));
    const auto ground = Physics::Cast({above, {0, -1, 0}}, 4.1f);
    if (ground && Physics::Overlap(ground->point + Vec3(0, 1, 0), 0.8f).empty()) return ground->point;
  }
}

People Shoot(Random& random) {
  People people;
  for (int i = 0; i < Dead; ++i) {
    const Placement at{.position = SomewhereToStand(random), .rotation = FromEuler({0, random.Between(0, 360), 0})};
    const auto& person = people.emplace_back(
        SceneObject::Copy(*Resources::Load<SceneObject>("People/RagdollM"), at).Find<RagdollSkeleton>());
    person->Data().bodyRigidbody->AddImpulse(
        {random.Between(-300, 300), random.Between(0, 100), random.Between(-300, 300)});
  }
  return people;
}

float Fastest(const People& people) {
  float speed = 0;
  for (const auto& person : people)
    for (const Ref<Body>& bone : person->Data().bones) speed = std::max(speed, glm::length(bone->Velocity()));
  return speed;
}

}  // namespace

int main() {
  TestScene scene("[]", "build/content");
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Foundry"));
  scene.Frames();
  const double nobody = MillisecondsAFrame(scene);
  std::array<double, HalfSeconds> costs{};
  std::array<float, HalfSeconds> speeds{};
  Random random(7);
  for (int round = 0; round < Rounds; ++round) {
    const People people = Shoot(random);
    scene.Frames(2);  // the first frame builds the ragdolls
    for (int half = 0; half < HalfSeconds; ++half) {
      costs[half] += (MillisecondsAFrame(scene) - nobody) / Rounds;
      speeds[half] = std::max(speeds[half], Fastest(people));
    }
    for (const auto& person : people) person->Object().Destroy();
    scene.Frames();
  }
  for (int half = 0; half < HalfSeconds; ++half)
    std::printf("%3.1f s  %.2f ms a frame, fastest limb %5.2f m/s\n", (half + 1) * 0.5, costs[half], speeds[half]);
}
