#pragma once
#include <optional>
#include <vector>

namespace game {

// What has lately changed a player's health, in the order in which it happened, however late news of it came.
class HealthModifications {
 public:
  // Puts a change into the list. If it comes late, and would have saved or killed the player, it returns the amount
  // that takes the later changes back; otherwise 0. Empty: the change comes too late to count.
  std::optional<int> Validate(int amount, double time, bool isDead, double mostLate);

 private:
  struct HealthModification {
    int amount;
    double time;  // of the room's clock
  };
  std::vector<HealthModification> m_all;
};

}  // namespace game
