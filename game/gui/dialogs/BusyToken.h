#pragma once
#include <memory>
#include <string_view>

namespace game {

// A turning wheel with `text` tells the player to wait, as long as any token lives. Keep the token in the object that
// waits: then it can't outlive the wait.
class BusyToken {
 public:
  explicit BusyToken(std::string_view text = {});

 private:
  std::shared_ptr<const void> m_end;
};

}  // namespace game
