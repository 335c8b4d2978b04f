#pragma once

namespace game {

// Components with this interface mark templates whose copies NetworkObjectPool may spawn on every client.
struct SharedCopy {
  virtual ~SharedCopy() = default;
};

}  // namespace game
