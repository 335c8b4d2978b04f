#pragma once
#include "engine/assets/Asset.h"
#include "game/foundation/Game.h"

namespace game {

// A designer asset of which there is exactly one, in "SingletonScriptableObjects". Its class derives from this.
template <class T> struct SingletoneScriptableObject : Asset {
  static Ref<T> Instance();
};

}  // namespace game
