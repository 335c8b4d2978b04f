#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
}

namespace game {

class ButtonsController;
struct IGuiManager;

// Locks every button, greys the interface out and shows a turning wheel, as long as anybody holds the lock.
struct UiLockController {
  static void Init(ButtonsController&, IGuiManager&);   // shows locks from now on, also those taken before
  static void Lock(const Tracked& owner, bool locked);  // one lock for each owner; it ends with the owner
  static void Uninit();                                 // forgets the owners, but unlocks no button
  static bool Locked();
  static Ref<engine::Material> LockedMaterial();  // null before the first lock
};

}  // namespace game
