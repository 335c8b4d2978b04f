#pragma once
#include <optional>
#include <string_view>

#include "game/foundation/events/Broadcaster.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/meta/server/ServerError.h"

namespace game {

// Waits for the server's answer to a request, with `text` over the screen. The wait ends at the first answer, or
// when the connection or this object ends.
class PendingRequest : public Tracked {
 public:
  using Refused = Delegate<const CS_ServerError&>;

  template <class E> PendingRequest(std::string_view text, Event<const E&>& success, Delegate<> done, Refused refused)
      : PendingRequest(text, std::move(done), std::move(refused)) {
    success += {this, &PendingRequest::OnSuccess};
  }
  bool IsWaiting() const { return m_busy.has_value(); }

 private:
  PendingRequest(std::string_view text, Delegate<> done, Refused refused);
  void OnSuccess();
  void OnError(const CS_ServerError& error);

  const Delegate<> m_done;
  const Refused m_refused;
  std::optional<BusyToken> m_busy;
};

}  // namespace game
