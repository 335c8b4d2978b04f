#pragma once

namespace game {

// On a thrown grenade, and on its template.
struct IGrenade {
  virtual ~IGrenade() = default;
  virtual bool HurtsFriends() const = 0;
};

}  // namespace game
