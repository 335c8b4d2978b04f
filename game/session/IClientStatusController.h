#pragma once
#include <string>

#include "game/session/DisconnectCause.h"

namespace game {

// Tells the meta server every 5 seconds that the client lives, and notices when the server doesn't answer.
struct IClientStatusController {
  virtual ~IClientStatusController() = default;
  virtual void Init() = 0;                           // once; later calls do nothing
  virtual std::string GetCurrentStatus() const = 0;  // JSON, for commands that carry it
  virtual void SetServerMaintenance(double untilUnixSeconds) = 0;
  virtual void Disconnect(DisconnectCause) = 0;
};

}  // namespace game
