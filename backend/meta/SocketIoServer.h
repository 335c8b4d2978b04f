#pragma once
#include <map>
#include <string>
#include <string_view>

#include "backend/meta/Fields.h"
#include "engine/net/Link.h"

namespace backend {

// The server's side of Socket.IO over WebSockets: greets, pings, and turns frames into commands.
class SocketIoServer : public engine::Server {
 public:
  void Opened(int peer) final;
  void Received(int peer, const engine::Packet& packet) final;
  void Closed(int peer) final;
  void Step(double now, double utc) override;

 protected:
  virtual void Command(int peer, const std::string& name, const Json& arguments) = 0;  // `arguments` is an object
  virtual void Left(int peer) = 0;

  void Push(int peer, std::string_view name, const Json& content);
  void PushToAll(std::string_view name, const Json& content);
  void HangUp(int peer);  // says goodbye, and calls Left before it returns
  // Writes into the log, but only a few times a second: else strangers could fill the disk.
  void Complain(int peer, const std::string& what);

 private:
  struct Session {
    double heardAt, pingedAt;
    engine::Budget frames = {}, bytes = {};
    bool hasJoined = false;
  };

  void Say(int peer, std::string frame) { send(peer, {engine::Channel::Ordered, std::move(frame)}); }
  void TakeEvent(int peer, std::string_view frame);

  double m_now = 0;
  engine::Budget m_complaints;
  std::map<int, Session> m_sessions;  // by peer
};

}  // namespace backend
