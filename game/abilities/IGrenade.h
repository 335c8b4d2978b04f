#pragma once

namespace game {

// On what is thrown, and on its template.
struct IGrenade {
  virtual ~IGrenade() = default;
  virtual bool HurtsFriends() const = 0;
};

}  // namespace game
