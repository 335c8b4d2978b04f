#pragma once
#include <optional>
#include <vector>

namespace game {

// What has lately changed a player's health, in the order in which it happened, however late news of it came.
class HealthModifications {
 public:
  // Puts a change into the list. One that comes late may turn life or death: then it gives what takes the later changes
  // back, else 0. None: it comes too late to count.
  std::optional<int> Validate(int amount, double time, bool isDead, double mostLate);

 private:
  struct HealthModification {
    int amount;
    double time;  // of the room's clock
  };
  std::vector<HealthModification> m_all;
};

}  // namespace game
