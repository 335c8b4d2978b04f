#pragma once
#include <optional>
#include <vector>

namespace game {

// What has lately changed a player's health, in the order in which it happened, however late news of it came.
class HealthModifications {
 public:
  // Adds a change. Returns the sum that undoes all later changes if this is a late hit on the living, or a late heal of
  // the dead; else 0. Empty: the change comes too late to count, and isn't added.
  std::optional<int> Validate(int amount, double time, bool isDead, double mostLate);

 private:
  struct HealthModification {
    int amount;
    double time;  // of the room's clock
  };
  std::vector<HealthModification> m_all;
};

}  // namespace game
