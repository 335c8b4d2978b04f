#pragma once
#include <string>

#include "engine/core/Event.h"

// Plays where nobody does: from the lobby into a battle, and through what comes behind it.
class Autopilot : public engine::Tracked {
 public:
  explicit Autopilot(std::string mode);  // of the battle; "": any

 private:
  void OnFrame();
  void StartMatch() const;

  const std::string m_mode;
  double m_next = 0;  // when it looks again
};
