#pragma once
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/foundation/log/CinderLog.h"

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

// A designer asset named like its class. Where there is none, its default values serve.
template <class T> struct ScriptableSingleton : Asset {
  virtual void OnCreate() {}  // called only if there is no such asset

  static Ref<T> Instance() {
    static Ref<T> instance;
    if (!instance) instance = Resources::Load<T>(NameOf<T>());
    if (!instance) {
      CinderLog::LogWarning("No instance of {0} found, using default values", NameOf<T>());
      static Global<T> standard;
      instance = *standard;
      instance->OnCreate();
    }
    return instance;
  }
};

}  // namespace game
