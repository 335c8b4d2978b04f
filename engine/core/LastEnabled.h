#pragma once
#include <vector>

#include "engine/core/Engine.h"
#include "engine/core/Scene.h"

namespace engine {

// Base of components of which only one counts at a time: of those that are enabled, the one enabled last.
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
