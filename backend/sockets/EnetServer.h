#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/net/Link.h"

namespace boost::asio {
class io_context;
}

namespace backend {

// Lets other processes reach a server over ENet. Packets are served in `io` as they come. Call Step all the time: it
// sends what has waited long enough.
class EnetServer {
 public:
  EnetServer(boost::asio::io_context& io, engine::Server& server, const std::string& address, std::uint16_t port);
  ~EnetServer();
  void Step();

 private:
  class Host;
  const std::unique_ptr<Host> m_host;
};

}  // namespace backend
