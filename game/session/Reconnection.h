#pragma once
#include <string>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"
#include "game/meta/server/ServerStatus.h"

namespace game {

// The way back after a lost connection: asks whether the server is up, then starts the whole game again.
class Reconnection : public Tracked {
 public:
  void Try();  // does nothing while it is under way
  void Restart(bool withDelay);
  void ShowMaintenance(double untilUnixSeconds);
  int Restarts() const { return m_restarts; }
  bool IsUnderWay() const { return m_isUnderWay; }  // asks the server, or restarts
  bool IsRestarting() const { return m_isRestarting; }

  Event<> Restarting;  // raised before a restart, for what has to end first
  Event<> Failed;      // the server doesn't answer

 private:
  void OnServerStatus(const ServerStatus& status);
  void OnNoServerStatus(const std::string& error);
  void StartAnew();

  bool m_isUnderWay = false, m_isRestarting = false;
  int m_restarts = 0;
};

}  // namespace game
