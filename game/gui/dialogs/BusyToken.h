#pragma once
#include <string_view>

#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

class ScreenMessage;

// "Connecting…" stands over the screen as long as any token lives. Keep it in whatever waits, and it can't be forgotten.
class BusyToken {
 public:
  explicit BusyToken(std::string_view text = {});
  ~BusyToken();
  BusyToken(BusyToken&&) noexcept;
  BusyToken& operator=(BusyToken&&) noexcept;

 private:
  Ref<ScreenMessage> m_messages;  // none: given away
};

}  // namespace game
