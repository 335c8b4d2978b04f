#pragma once
#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "game/battle/pickups/StuffController.h"
#include "game/foundation/pools/ObjectPool.h"
#include "tests/watch/Watch.h"

namespace game {

// For tests: what somebody throws or fires comes down. It and its effects vanish in time, also for players who come
// later.
class ThingsWatch final : public Watch {
  void Look() override {
    if (!LivingMe()) return;
    for (const Ref<NetObject>& thing : Scenes::FindAll<NetObject>()) {
      if (thing->Object().Find<Body>() && IsShown(thing->Object())) Look(thing->Object());
    }
    for (const Ref<SceneObject>& thing : ObjectPool::GetSpawned({})) {
      if (thing->IsActive() && !thing->Parent() && !thing->Find<StuffController>()) Look(*thing);
    }
  }

  // What somebody is about to throw is there already, but hidden until it flies.
  static bool IsShown(const SceneObject& thing) {
    return std::ranges::any_of(thing.FindAllInChildren<Renderer>(), &Renderer::IsActiveAndEnabled);
  }

  void Look(const SceneObject& thing) {
    constexpr double Longest = 35;                       // seconds: mines lie there for 30
    constexpr double Falling = 1.5;                      // seconds
    const std::uint64_t use = ObjectPool::UseOf(thing);  // each use of a pooled object is a thing of its own
    const std::uint64_t number = use != 0 ? use : thing.Id();
    Tell(Longest, "{0} {1} doesn't vanish", thing.name, number);
    const Vec3 at = thing.Position();
    if (thing.Find<Body>() && Physics::Overlap(at, 0.5f, Layers::GetLayerMasks({"Level"})).empty())
      Tell(Falling, "{0} {1} hangs in the air at {2} {3} {4}", thing.name, number, at.x, at.y, at.z);
  }
};

}  // namespace game
