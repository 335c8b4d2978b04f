// How maps play, worked out from their plans: for whoever draws one.
#pragma once
#include "content/make/Maker.h"

namespace make {

// Prints how a battle will feel: when sides meet, how far one sees, where cover, a way out or a bot's path is missing.
void TellTactics(const Sources&);

}  // namespace make
