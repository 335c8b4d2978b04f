#include "game/meta/server/PendingRequest.h"

#include "game/foundation/events/Broadcaster.h"

namespace game {

using Codes = BroadcasterEventCodes;

PendingRequest::PendingRequest(std::string_view text, Codes success, Delegate<> done, Refused refused)
    : m_success(success), m_done(std::move(done)), m_refused(std::move(refused)), m_busy(text) {
  IBroadcaster& bus = Bus();
  bus.AddListener(m_success, {this, &PendingRequest::OnSuccess});
  bus.AddListener(Codes::Error, {this, &PendingRequest::OnError});
  bus.AddListener(Codes::MetaServerDisconnect, {this, &PendingRequest::OnDisconnect});
}

// Whoever is called may destroy this or ask anew.
void PendingRequest::OnSuccess(EventParams) {
  const Delegate<> done = m_done;
  End();
  done();
}

void PendingRequest::OnError(EventParams parameters) {
  const Refused refused = m_refused;
  End();
  refused(parameters.Next<CS_ServerError>());
}

void PendingRequest::End() {
  if (!m_busy) return;
  m_busy.reset();
  IBroadcaster& bus = Bus();
  bus.RemoveListener(m_success, {this, &PendingRequest::OnSuccess});
  bus.RemoveListener(Codes::Error, {this, &PendingRequest::OnError});
  bus.RemoveListener(Codes::MetaServerDisconnect, {this, &PendingRequest::OnDisconnect});
}

}  // namespace game
