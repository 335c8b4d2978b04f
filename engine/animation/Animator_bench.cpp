/*
 * Measures one animation step for eight bodies of twenty bones each, with two clips mixed half and
 * half. Evaluate is called directly, so the rest of a scene's frame isn't in the result.
 */
#include "engine/animation/Animator.h"

#include <benchmark/benchmark.h>

#include <string>

#include "engine/testing/TestScene.h"

namespace engine {
namespace {

constexpr int animators = 8, bones = 20;

// A clip in which all bones turn all the time.
std::string WalkingClip() {
  // The keys at 0 and 0.7 are equal, so the loop closes without a jump.
  std::string channels;
  for (int bone = 0; bone < bones; ++bone) {
    channels += (bone ? ", " : "") + std::string("[\"Bone") + std::to_string(bone) +
                "\", \"rotation\", [[0, 10, 0, 0], [0.2, 0, 10, 0], [0.4, -10, 0, 5], [0.7, 10, 0, 0]]]";
  }
  return "{\"length\": 0.7, \"loop\": true, \"channels\": [" + channels + "]}";
}

// Three chains of limbs, as in a body.
Animator& AddBody(TestScene& scene) {
  Animator& animator = scene.Add<Animator>("Body");
  Ref<SceneObject> parent = animator.Object();
  for (int bone = 0; bone < bones; ++bone) {
    // Bones 0, 7 and 14 hang on the body itself, which gives chains of 7, 7 and 6 bones.
    if (bone % 7 == 0) parent = animator.Object();
    parent = SceneObject::Create("Bone" + std::to_string(bone), parent);
    parent->SetLocalPosition({0, 0.2f, 0});
  }
  animator.SetController(Resources::Load<AnimatorController>("Motion/body"));
  return animator;
}

void EightAnimators(benchmark::State& state) {
  TestScene scene;
  TestScene::Put("Motion/Walk.anim", WalkingClip());
  TestScene::Put("Motion/Run.anim", WalkingClip());
  TestScene::Put("Motion/body.controller", R"({"floats": "Speed=0.5", "layers": [{"states": [
      {"name": "Move", "blend": "Speed", "clips": [["Motion/Walk"], ["Motion/Run", 1]]}]}]})");
  std::vector<Animator*> bodies;
  for (int i = 0; i < animators; ++i) bodies.push_back(&AddBody(scene));

  // A fixed 1000 frames come before the checksum, so it doesn't depend on how many iterations the
  // library chooses for the timed loop. A changed checksum thus means changed poses, not a
  // different run length.
  for (int frame = 0; frame < 1000; ++frame) {
    for (Animator* body : bodies) body->Evaluate(1 / 60.0f);
  }
  double checksum = 0;
  for (const Animator* body : bodies) {
    for (const SceneObject* limb : body->Object().Children()) checksum += ToEuler(limb->LocalRotation()).x;
  }
  for (auto _ : state) {
    for (Animator* body : bodies) body->Evaluate(1 / 60.0f);
  }
  state.counters["checksum"] = checksum;
}
BENCHMARK(EightAnimators)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
