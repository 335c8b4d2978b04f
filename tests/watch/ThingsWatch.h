#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/battle/pickups/StuffController.h"
#include "game/foundation/pools/ObjectPool.h"
#include "tests/watch/Me.h"

namespace game {

// For tests: what somebody has thrown, fired or burst comes down, and is gone when its time is over, also for whoever comes
// later.
class ThingsWatch {
 public:
  std::vector<std::string> Faults() {
    constexpr std::uint64_t Every = 30;  // frames
    if (Clock::Frame() % Every != 0) return m_faults;
    m_faults.clear();
    const std::unordered_map<Ref<SceneObject>, Thing> before = std::exchange(m_things, {});
    if (!LivingMe()) return m_faults;
    for (const Ref<NetObject>& thing : Scenes::FindAll<NetObject>()) {
      if (thing->Object().Find<Body>()) Watch(thing->Object(), before);
    }
    for (const Ref<SceneObject>& thing : ObjectPool::GetSpawned({})) {
      if (thing->IsActive() && !thing->Parent() && !thing->Find<StuffController>()) Watch(*thing, before);
    }
    return m_faults;
  }

 private:
  struct Thing {
    Vec3 place{0};
    double since = Clock::Now(), still = Clock::Now();
  };

  void Watch(SceneObject& object, const std::unordered_map<Ref<SceneObject>, Thing>& before) {
    constexpr double Longest = 35, Falling = 1.5;  // seconds: mines lie there for 30
    const auto known = before.find(object);
    Thing& thing = m_things[object] = known == before.end() ? Thing() : known->second;
    if (std::exchange(thing.place, object.Position()) != object.Position()) thing.still = Clock::Now();
    if (Clock::Now() > thing.since + Longest) m_faults.push_back(object.name + " doesn't vanish");
    const bool hangs =
        object.Find<Body>() && Clock::Now() > thing.still + Falling &&
        !Physics::CastLine(object.Position(), object.Position() - Vec3(0, 0.5f, 0), Layers::GetLayerMasks({"Level"}));
    if (hangs) m_faults.push_back(object.name + " hangs in the air");
  }

  std::unordered_map<Ref<SceneObject>, Thing> m_things;
  std::vector<std::string> m_faults;
};

}  // namespace game
