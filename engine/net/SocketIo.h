#pragma once
#include <string>
#include <string_view>

#include "engine/core/Event.h"

namespace engine {

class SocketIo : public Tracked {
 public:
  void Open(const std::string&
                url);  // "server://meta/socket.io/?EIO=4&transport=websocket". Drops an earlier link without a word
  void Close();        // says goodbye; raises nothing
  bool IsConnected() const;
  void Emit(std::string_view name, std::string_view json);  // one object. Not connected: dropped
  void Dispatch();  // its owner calls it in every OnStep; everything below is raised in there
  Event<> Opened;   // commands go through from now on
  Event<const std::string&, const std::string&> Received;  // name, JSON text ("{}" when there is none)
  Event<bool> Lost;  // true: error (cause 2004), false: closed (2005). Nothing reconnects by itself
};

}  // namespace engine
