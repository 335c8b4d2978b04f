#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
}

namespace game {

// Locks every button, greys the interface out and shows that it waits, as long as anybody holds the lock.
struct UiLockController {
  static void Lock(const Tracked& owner, bool locked);  // one lock for each owner
  static bool Locked();
  static Ref<Material> LockedMaterial();
};

}  // namespace game
