#pragma once
#include <algorithm>
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// Which items must come and which must go so that one list becomes another, in the lists' order. Nulls don't count.
struct StateTransition {
  template <class T> struct Actions {
    std::vector<T> add, remove;
  };

  template <class T> static Actions<T> transit(const std::vector<T>& oldState, const std::vector<T>& newState) {
    return {.add = Missing(newState, oldState), .remove = Missing(oldState, newState)};
  }

 private:
  template <class T> static std::vector<T> Missing(const std::vector<T>& from, const std::vector<T>& in) {
    std::vector<T> missing;
    std::ranges::copy_if(from, std::back_inserter(missing), [&](const T& item) {
      if constexpr (requires { item == nullptr; }) {
        if (item == nullptr) return false;
      }
      return std::ranges::find(in, item) == in.end();
    });
    return missing;
  }
};

}  // namespace game
