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
  // `url` is like "server://meta/socket.io/?EIO=4&transport=websocket". An earlier link is dropped without a word.
  void Open(const std::string& url);
  void Close();  // says goodbye; raises nothing
  bool IsConnected() const { return m_isJoined; }
  void Emit(std::string_view name, std::string_view json);  // not connected: dropped

  // Its owner calls this in every frame; all events below are raised in here.
  // A goodbye of the server comes as Received "close" or "disconnect", not as Lost.
  void Dispatch();

  Event<> Opened;                                          // from now on Emit works
  Event<const std::string&, const std::string&> Received;  // name and object, as text; without an object "{}"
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
  bool m_isPinging = false;  // the server speaks the older dialect, in which the client pings
  double m_heardAt = 0, m_pingedAt = 0, m_pingInterval = 25;
};

}  // namespace engine
