#pragma once
#include "engine/net/HttpTransfers.h"
#include "engine/net/Room.h"
#include "engine/net/links/LocalServers.h"
#include "engine/net/room/NetObjects.h"

namespace engine {

// This folder's part of each frame, in its order: servers in this process step, the room tells what came, HTTP answers
// turn done; at the end of the frame states are written and packets leave.
struct Network {
  static Network& Current();
  Network();

  LocalServers servers;
  HttpTransfers http;
  NetObjects objects;
  Room room;

 private:
  void Receive();
};

}  // namespace engine
