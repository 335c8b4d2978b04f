#pragma once
#include <memory>
#include <string_view>

namespace game {

// "Connecting…" stands over the screen as long as any token lives. Keep it in whatever waits, and it can't be forgotten.
class BusyToken {
 public:
  explicit BusyToken(std::string_view text = {});

 private:
  std::shared_ptr<const void> m_end;
};

}  // namespace game
