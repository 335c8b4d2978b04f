#pragma once

namespace engine {

// A component of what nobody can destroy for the others, not even the master, whose it is.
struct NetLasting {
  virtual ~NetLasting() = default;
};

}  // namespace engine
