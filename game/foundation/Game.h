#pragma once
#include <algorithm>

// The game stands on the engine and names its types without a prefix. Where both have a name, the game's own wins.
namespace engine {}
namespace game {
using namespace engine;

// The first of several things whose `member` has this value. Null: none.
auto* FindBy(auto& things, const auto& value, auto member) {
  const auto found = std::ranges::find(things, value, member);
  return found == std::ranges::end(things) ? nullptr : &*found;
}

}  // namespace game
