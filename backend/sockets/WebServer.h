#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/net/Link.h"

namespace boost::asio {
class io_context;
}

namespace backend {

// Lets other processes reach a server by HTTP and WebSocket, both on one port. All its work is done in `io`.
class WebServer {
 public:
  WebServer(boost::asio::io_context& io, engine::Server& server, const std::string& address, std::uint16_t port);
  ~WebServer();

 private:
  class Listener;
  const std::shared_ptr<Listener> m_listener;
};

}  // namespace backend
