#pragma once
#include <optional>
#include <string_view>

#include "game/foundation/events/BroadcasterEventCodes.h"
#include "game/foundation/events/EventParams.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/meta/server/ServerError.h"

namespace game {

// While the server is asked for something: the screen waits, and the player reads what for. It ends with the first answer,
// with the connection, or with its owner.
class PendingRequest : public Tracked {
 public:
  using Refused = Delegate<const CS_ServerError&>;

  PendingRequest(std::string_view text, BroadcasterEventCodes success, Delegate<> done, Refused refused);
  ~PendingRequest() override { End(); }
  bool IsWaiting() const { return m_busy.has_value(); }

 private:
  void OnSuccess(EventParams);
  void OnError(EventParams);
  void OnDisconnect(EventParams) { End(); }
  void End();

  const BroadcasterEventCodes m_success;
  const Delegate<> m_done;
  const Refused m_refused;
  std::optional<BusyToken> m_busy;
};

}  // namespace game
