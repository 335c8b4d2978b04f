#pragma once
// The game stands on the engine and names its types without a prefix. Where both have a name, the game's own wins.
namespace engine {}
namespace game {
using namespace engine;
}
