#pragma once
#include <string>
#include "game/foundation/Game.h"

namespace game {

// "Connecting…" stands over the screen as long as any token lives. Keep it in whatever waits, and it can't be forgotten.
class BusyToken {
 public:
  explicit BusyToken(std::string text = {});
  ~BusyToken();
  BusyToken(BusyToken&&) noexcept;
  BusyToken& operator=(BusyToken&&) noexcept;
};

}  // namespace game
