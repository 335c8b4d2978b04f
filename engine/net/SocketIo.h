#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/net/Link.h"

namespace engine {

// A Socket.IO client: named events with one JSON object each, both ways, over one WebSocket. It doesn't reconnect by
// itself.
class SocketIo : public Tracked {
 public:
  // "server://meta/socket.io/?EIO=4&transport=websocket". Drops an earlier link without a word.
  void Open(const std::string& url);
  void Close();  // says goodbye; raises nothing
  bool IsConnected() const { return m_isJoined; }
  void Emit(std::string_view name, std::string_view json);  // not connected: dropped

  // Its owner calls this in every frame; all events below are raised in here.
  void Dispatch();

  Event<> Opened;                                          // commands go through from now on
  Event<const std::string&, const std::string&> Received;  // name, its object as it came ("{}": none)
  Event<bool> Lost;                                        // true: an error, false: the connection closed

 private:
  void Say(std::string frame);
  void Take(const std::string& frame);
  void Greet(std::string_view json);
  void TakeEvent(std::string_view frame);
  void Leave(const std::string& goodbye);
  void Lose(bool isError);

  std::unique_ptr<Link> m_link;
  bool m_isJoined = false;
  bool m_isPinging = false;  // the older of the two dialects: the client asks whether the other side is there
  double m_heardAt = 0, m_pingedAt = 0, m_pingInterval = 25;
};

}  // namespace engine
