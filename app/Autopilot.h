#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "app/Explorer.h"
#include "app/Journal.h"
#include "engine/core/Event.h"

// Goes from the lobby into a battle, or looks for a screen. If no person plays, it also presses the buttons that lead
// to the lobby, both at the start and after a battle.
class Autopilot : public engine::Tracked {
 public:
  // An empty `mode` is any, an empty `until` leaves the game to a person. While the journal takes a picture, nothing is
  // pressed.
  Autopilot(std::string mode, std::string until, const Journal&);

 private:
  void OnFrame();
  void StartMatch();
  void GoOnFromLobby();
  void GoOnInBattle();

  const std::string m_mode, m_until;
  const std::function<bool()> m_isThere;  // whether the game has come to `until`; none: `until` is empty
  const Journal& m_journal;
  Explorer m_explorer;
  bool m_hasStarted = false;
  double m_next = 0;  // when it may press the next button
};
