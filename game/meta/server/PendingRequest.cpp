#include "game/meta/server/PendingRequest.h"

#include "game/meta/server/ServerEvents.h"

namespace game {

PendingRequest::PendingRequest(std::string_view text, Delegate<> done, Refused refused)
    : m_done(std::move(done)), m_refused(std::move(refused)), m_busy(text) {
  Broadcaster::On<CS_ServerError>() += {this, &PendingRequest::OnError};
  Broadcaster::On<MetaServerDisconnect>() += {this, [this] { m_busy.reset(); }};
}

// Calls a copy of the callback, since the callback may destroy this object.
void PendingRequest::OnSuccess() {
  if (!IsWaiting()) return;
  m_busy.reset();
  const Delegate<> done = m_done;
  done();
}

void PendingRequest::OnError(const CS_ServerError& error) {
  if (!IsWaiting()) return;
  m_busy.reset();
  const Refused refused = m_refused;
  refused(error);
}

}  // namespace game
