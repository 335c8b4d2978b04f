#include "engine/net/Network.h"

#include "engine/core/Engine.h"

namespace engine {

Network& Network::Current() {
  static Global<Network> network;
  return *network;
}

Network::Network() {
  Engine::Current().At(Phase::Receive) += {this, &Network::Receive};
  Engine::Current().At(Phase::Send) += {&room, &Room::Send};
}

void Network::Receive() {
  servers.Step(Clock::RealNow(), Clock::Utc());
  room.Receive();
  http.Receive();
}

}  // namespace engine
