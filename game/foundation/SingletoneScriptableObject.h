#pragma once
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// A designer asset of which there is exactly one, in "SingletonScriptableObjects". Its class derives from this.
template <class T> struct SingletoneScriptableObject : Asset {
  static Ref<T> Instance() {
    static Ref<T> instance;
    if (!instance) {
      const auto assets = Resources::LoadAll<T>("SingletonScriptableObjects");
      if (!assets.empty()) instance = assets.front();
    }
    return instance;
  }
};

}  // namespace game
