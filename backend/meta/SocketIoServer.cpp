#include "backend/meta/SocketIoServer.h"

#include <exception>
#include <vector>

#include "engine/core/Log.h"

namespace backend {

namespace {

constexpr double PingInterval = 25, PingPatience = 60;
constexpr int LongestFrame = 16 << 10;  // bytes from a client: longer JSON could take too long to read

Json Greeting(int peer) {
  return {{"sid", "session-" + std::to_string(peer)},
          {"upgrades", Json::array()},
          {"pingInterval", static_cast<int>(PingInterval * 1000)},
          {"pingTimeout", static_cast<int>(PingPatience * 1000)},
          {"maxPayload", LongestFrame}};
}

}  // namespace

void SocketIoServer::Opened(int peer) {
  m_sessions[peer] = {.heardAt = m_now, .pingedAt = m_now};
  Say(peer, "0" + Greeting(peer).dump());
}

void SocketIoServer::Closed(int peer) {
  if (m_sessions.erase(peer)) Left(peer);
}

void SocketIoServer::HangUp(int peer) {
  if (!m_sessions.contains(peer)) return;
  Say(peer, "41");
  drop(peer);
  Closed(peer);
}

void SocketIoServer::Step(double now, double /*utc*/) {
  m_now = now;
  std::vector<int> silent;
  for (auto& [peer, session] : m_sessions) {
    if (now - session.heardAt > PingInterval + PingPatience) {
      silent.push_back(peer);
    } else if (now - session.pingedAt >= PingInterval) {
      session.pingedAt = now;
      Say(peer, "2");
    }
  }
  for (const int peer : silent) HangUp(peer);
}

void SocketIoServer::Received(int peer, const engine::Packet& packet) {
  const auto found = m_sessions.find(peer);
  if (found == m_sessions.end()) return;
  const std::string& frame = packet.bytes;
  Session& session = found->second;
  constexpr std::size_t MostFrames = 200, MostBytes = 4 * LongestFrame;  // per second
  if (!session.frames.Take(m_now, 1, MostFrames) || !session.bytes.Take(m_now, frame.size(), MostBytes))
    return HangUp(peer);
  session.heardAt = m_now;
  if (frame.starts_with("42")) {
    if (session.hasJoined) TakeEvent(peer, std::string_view(frame).substr(2));
  } else if (frame.starts_with("40")) {
    session.hasJoined = true;
    Say(peer, "40" + Json{{"sid", "player-" + std::to_string(peer)}}.dump());
  } else if (frame.starts_with("2")) {
    Say(peer, "3" + frame.substr(1));
  } else if (frame.starts_with("41") || frame.starts_with("1")) {
    drop(peer);
    Closed(peer);
  }
}

void SocketIoServer::TakeEvent(int peer, std::string_view frame) {
  const auto event = frame.size() <= LongestFrame ? engine::ParseJson(frame) : std::nullopt;
  if (!event || !event->is_array() || event->empty() || !event->front().is_string()) {
    return Complain(peer, "sent an event that can't be read");
  }
  const bool hasArguments = event->size() > 1 && (*event)[1].is_object();
  const std::string name = event->front().get<std::string>();
  try {
    Command(peer, name, hasArguments ? (*event)[1] : Json::object());
  } catch (const std::exception& fault) {
    engine::Log::Error("\"" + name + "\" failed: " + fault.what());
  }
}

void SocketIoServer::Complain(int peer, const std::string& what) {
  constexpr std::size_t Most = 10;
  if (m_complaints.Take(m_now, 1, Most)) engine::Log::Warning("Client " + std::to_string(peer) + " " + what);
}

void SocketIoServer::Push(int peer, std::string_view name, const Json& content) {
  Say(peer, "42" + Json::array({name, content}).dump());
}

void SocketIoServer::PushToAll(std::string_view name, const Json& content) {
  for (const auto& [peer, session] : m_sessions) {
    if (session.hasJoined) Push(peer, name, content);
  }
}

}  // namespace backend
