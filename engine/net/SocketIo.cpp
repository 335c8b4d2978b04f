#include "engine/net/SocketIo.h"

#include <algorithm>

#include "engine/assets/Json.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

constexpr double PatienceSeconds = 60;  // how long the server may be silent, on top of the ping interval
constexpr int MostFrames = 25;          // taken in one Dispatch: after a long pause thousands may be waiting

// How frames begin. The first digit is the transport's: "4" is a message. A message has a second digit for its kind.
constexpr std::string_view OpenFrame = "0", CloseFrame = "1", PingFrame = "2", PongFrame = "3";
constexpr std::string_view JoinFrame = "40", LeaveFrame = "41", EventFrame = "42", RefusalFrame = "44";

}  // namespace

void SocketIo::Open(const std::string& url) {
  m_isJoined = m_isPinging = false;
  m_heardAt = Clock::RealNow();
  m_link = Link::Open(url);
}

void SocketIo::Close() {
  if (m_isJoined) {
    Say(std::string(LeaveFrame));
    Say(std::string(CloseFrame));
  }
  m_isJoined = false;
  m_link.reset();
}

void SocketIo::Say(std::string frame) { m_link->Send({Channel::Ordered, std::move(frame)}); }

void SocketIo::Emit(std::string_view name, std::string_view json) {
  if (m_isJoined) Say(std::string(EventFrame) + "[" + Json(name).dump() + "," + std::string(json) + "]");
}

void SocketIo::Dispatch() {
  const double now = Clock::RealNow();
  for (int taken = 0; m_link; ++taken) {
    if (taken == MostFrames) return;
    const auto packet = m_link->Receive();
    if (!packet) break;
    m_heardAt = now;
    Take(packet->bytes);
  }
  if (!m_link) return;
  if (m_link->Now() == Link::State::Broken) return Lose(true);
  if (m_link->Now() == Link::State::Ended || now - m_heardAt > m_pingInterval + PatienceSeconds) return Lose(false);
  if (m_isJoined && m_isPinging && now - m_pingedAt >= m_pingInterval) {
    m_pingedAt = now;
    Say(std::string(PingFrame));
  }
}

void SocketIo::Take(const std::string& frame) {
  const auto is = [&](std::string_view kind) { return frame.starts_with(kind); };
  if (is(OpenFrame)) return Greet(std::string_view(frame).substr(1));
  if (is(CloseFrame)) return Leave("close");
  if (is(PingFrame)) return Say(std::string(PongFrame) + frame.substr(1));
  if (is(PongFrame)) return;
  if (is(LeaveFrame)) return Leave("disconnect");
  if (is(EventFrame)) return TakeEvent(std::string_view(frame).substr(EventFrame.size()));
  if (is(RefusalFrame)) return Lose(true);
  if (is(JoinFrame)) {
    if (std::exchange(m_isJoined, true)) return;
    m_pingedAt = Clock::RealNow();
    Opened.Raise();
  }
}

// Today's servers wait until the client asks to join, and send pings. Older ones let everybody in, and wait for the
// client's pings. Only today's name a "maxPayload".
void SocketIo::Greet(std::string_view json) {
  const auto greeting = ParseJson(json);
  if (!greeting || !greeting->is_object()) return Lose(true);
  const auto interval = greeting->find("pingInterval");
  if (interval != greeting->end() && interval->is_number()) {
    m_pingInterval = std::clamp(interval->get<double>() / 1000, 1.0, 600.0);
  }
  m_isPinging = !greeting->contains("maxPayload");
  if (!m_isPinging) Say(std::string(JoinFrame));
}

// A frame is ["name",{...}]. Its object stays text: whoever takes the event reads it, once.
void SocketIo::TakeEvent(std::string_view frame) {
  frame.remove_prefix(std::min(frame.find('['), frame.size()));  // skips a number that asks for a receipt
  const std::size_t nameEnd = frame.find('"', 2);
  if (!frame.starts_with("[\"") || nameEnd == frame.npos || !frame.ends_with(']')) {
    return Log::Warning("The server sent an event that can't be read: " + std::string(frame.substr(0, 80)));
  }
  const std::string_view object = frame.substr(nameEnd + 1, frame.size() - nameEnd - 2);
  Received.Raise(std::string(frame.substr(2, nameEnd - 2)), object.empty() ? "{}" : std::string(object.substr(1)));
}

void SocketIo::Leave(const std::string& goodbye) {
  m_isJoined = false;
  m_link.reset();
  Received.Raise(goodbye, "{}");
}

void SocketIo::Lose(bool isError) {
  m_isJoined = false;
  m_link.reset();
  Lost.Raise(isError);
}

}  // namespace engine
