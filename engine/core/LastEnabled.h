#pragma once
#include <vector>

#include "engine/core/Engine.h"
#include "engine/core/Scene.h"

namespace engine {

// Base of a component of which the one enabled last counts, and the one before it again once that is off.
template <class T> class LastEnabled : public Component {
 public:
  static Ref<T> Current() { return All().empty() ? nullptr : All().back(); }

  void OnEnable() override { All().push_back(static_cast<T&>(*this)); }
  void OnDisable() override { std::erase(All(), Ref<T>(static_cast<T&>(*this))); }

 private:
  static std::vector<Ref<T>>& All() {
    static Global<std::vector<Ref<T>>> all;
    return *all;
  }
};

}  // namespace engine
