#include "game/player/PlayerControllersManager.h"

namespace game {

static const Registered<PlayerControllersManager> registered;

}  // namespace game
