#pragma once

namespace game {

// On templates whose copies the master lets appear on every client, by the NetworkObjectPool.
struct SharedCopy {
  virtual ~SharedCopy() = default;
};

}  // namespace game
