#pragma once

namespace game {

// A component of each thrown grenade, and of its template.
struct IGrenade {
  virtual ~IGrenade() = default;
  virtual bool HurtsFriends() const = 0;
};

}  // namespace game
