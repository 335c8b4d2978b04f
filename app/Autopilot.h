#pragma once
#include <string>

#include "engine/core/Event.h"

// Goes from the lobby into a battle. Where nobody plays it also presses what leads on behind it.
class Autopilot : public engine::Tracked {
 public:
  Autopilot(std::string mode, bool isAlone);  // mode "": any

 private:
  void OnFrame();
  void StartMatch();

  const std::string m_mode;
  const bool m_isAlone;
  bool m_hasStarted = false;
  double m_next = 0;  // when it looks again
};
