#pragma once
#include "engine/net/HttpTransfers.h"
#include "engine/net/Room.h"
#include "engine/net/links/LocalServers.h"
#include "engine/net/room/NetObjects.h"

namespace engine {

// What this folder does in each frame, in this order: servers in this process step, the room tells what has come, and
// HTTP requests turn done; at the end of the frame states are written and packets leave.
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
