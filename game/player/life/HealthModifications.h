#pragma once
#include <optional>
#include <vector>

namespace game {

// What has lately changed a player's health, in the order in which it happened, however late news of it came.
class HealthModifications {
 public:
  // Takes one more into the list. Gives what changed later and counts again; none: it comes too late to count.
  std::optional<int> Validate(int amount, double time, bool isDead, double mostLate);

 private:
  struct HealthModification {
    int amount;
    double time;  // of the room's clock
  };
  std::vector<HealthModification> m_all;
};

}  // namespace game
