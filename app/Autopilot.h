#pragma once
#include <string>
#include <string_view>

#include "engine/core/Event.h"

// Goes from the lobby into a battle, or through the menus to a screen. Where nobody plays it also presses what leads on
// before the lobby and behind the battle.
class Autopilot : public engine::Tracked {
 public:
  Autopilot(std::string mode, std::string until);  // mode "": any; until "": somebody plays

 private:
  void OnFrame();
  void StartMatch();
  void GoOnToScreen() const;

  const std::string m_mode, m_until;
  bool m_hasStarted = false;
  double m_next = 0;  // when it looks again
};
