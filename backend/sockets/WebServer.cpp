#include "backend/sockets/WebServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <chrono>
#include <deque>
#include <map>
#include <optional>
#include <stdexcept>
#include <vector>

namespace backend {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using Error = boost::system::error_code;

constexpr auto RequestPatience = std::chrono::seconds(30);
constexpr std::size_t LongestMessage = 16 << 10;  // bytes from a client
constexpr std::size_t MostWaiting = 256 << 10;    // bytes that may wait for a client that doesn't read
constexpr int MostFromOneAddress = 1000;          // open connections

class Session;

// What the sessions of one listener share. Once the listener is gone, `server` is null.
struct Shared {
  engine::Server* server;
  std::map<int, std::shared_ptr<Session>> sockets = {};  // by peer
  int lastPeer = 0;
  std::map<std::string, int> connections = {};                 // by address
  std::vector<std::weak_ptr<const std::string>> answers = {};  // pages that clients still read

  // Keeps a page once, however many clients read it, and however slowly.
  std::shared_ptr<const std::string> Once(std::string answer) {
    std::erase_if(answers, [](const auto& each) { return each.expired(); });
    for (const auto& each : answers) {
      if (auto same = each.lock(); *same == answer) return same;
    }
    auto first = std::make_shared<const std::string>(std::move(answer));
    answers.push_back(first);
    return first;
  }
};

// One connection: HTTP requests, until one of them turns it into a WebSocket.
class Session : public std::enable_shared_from_this<Session> {
 public:
  Session(std::shared_ptr<Shared> shared, tcp::socket socket)
      : m_shared(std::move(shared)), m_address(AddressOf(socket)), m_socket(std::move(socket)) {
    ++m_shared->connections[m_address];
  }
  ~Session() {
    if (--m_shared->connections[m_address] == 0) m_shared->connections.erase(m_address);
  }

  bool IsOneTooMany() const { return m_shared->connections[m_address] > MostFromOneAddress; }

  void ReadRequest() {
    m_request = {};
    beast::get_lowest_layer(m_socket).expires_after(RequestPatience);
    http::async_read(m_socket.next_layer(), m_buffer, m_request, [self = shared_from_this()](Error error, auto) {
      if (error || !self->m_shared->server) return;
      websocket::is_upgrade(self->m_request) ? self->Upgrade() : self->Answer();
    });
  }

  void Send(std::string message) {
    if (m_isEnding) return;
    m_waitingBytes += message.size();
    m_waiting.push_back(std::move(message));
    if (m_waitingBytes > MostWaiting) return HangUp();
    if (m_waiting.size() == 1) Write();
  }

  const std::string& Address() const { return m_address; }

  // Sends what still waits, then ends the connection.
  void Close() {
    m_isEnding = true;
    if (!m_waiting.empty()) return;
    m_socket.async_close(websocket::close_code::normal, [self = shared_from_this()](Error) {});
  }

 private:
  // Empty for programs of this machine, and for everybody behind a proxy on it.
  static std::string AddressOf(const tcp::socket& socket) {
    Error error;
    const auto address = socket.remote_endpoint(error).address();
    return address.is_loopback() ? "" : address.to_string();
  }

  void Answer() {
    const bool isGet = m_request.method() == http::verb::get;
    const auto target = m_request.target();
    engine::Answer answer =
        isGet ? m_shared->server->Get({target.data(), target.size()}) : engine::Answer{.status = 405};
    m_response = {};
    m_response.result(static_cast<unsigned>(answer.status));
    m_response.set(http::field::content_type, answer.type);
    m_page = m_shared->Once(std::move(answer.body));
    m_response.body() = {m_page->data(), m_page->size()};
    m_response.keep_alive(m_request.keep_alive());
    m_response.prepare_payload();
    m_serializer.emplace(m_response);
    WriteAnswer();
  }

  // The answer goes out piece by piece: a slow reader gets the same patience for each.
  void WriteAnswer() {
    beast::get_lowest_layer(m_socket).expires_after(RequestPatience);
    http::async_write_some(m_socket.next_layer(), *m_serializer, [self = shared_from_this()](Error error, auto) {
      if (error) return;
      if (!self->m_serializer->is_done()) return self->WriteAnswer();
      if (self->m_response.keep_alive()) self->ReadRequest();
    });
  }

  void HangUp() {
    m_isEnding = true;
    beast::get_lowest_layer(m_socket).cancel();  // its pending read ends the session
  }

  void Upgrade() {
    beast::get_lowest_layer(m_socket).expires_never();
    m_socket.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
    m_socket.read_message_max(LongestMessage);
    m_socket.async_accept(m_request, [self = shared_from_this()](Error error) {
      if (error || !self->m_shared->server) return;
      self->m_buffer.clear();
      self->m_peer = ++self->m_shared->lastPeer;
      self->m_shared->sockets[self->m_peer] = self;
      self->m_shared->server->Opened(self->m_peer);
      self->Read();
    });
  }

  void Read() {
    m_socket.async_read(m_buffer, [self = shared_from_this()](Error error, auto) {
      if (error) return self->End();
      const std::string message = beast::buffers_to_string(self->m_buffer.data());
      self->m_buffer.clear();
      if (!self->m_shared->sockets.contains(self->m_peer)) return;
      self->m_shared->server->Received(self->m_peer, {engine::Channel::Ordered, message});
      self->Read();
    });
  }

  void Write() {
    m_socket.async_write(asio::buffer(m_waiting.front()), [self = shared_from_this()](Error error, auto) {
      if (error) return self->End();
      self->m_waitingBytes -= self->m_waiting.front().size();
      self->m_waiting.pop_front();
      if (!self->m_waiting.empty()) {
        self->Write();
      } else if (self->m_isEnding) {
        self->Close();
      }
    });
  }

  void End() {
    if (m_shared->sockets.erase(m_peer)) m_shared->server->Closed(m_peer);
  }

  const std::shared_ptr<Shared> m_shared;
  const std::string m_address;
  websocket::stream<beast::tcp_stream> m_socket;
  beast::flat_buffer m_buffer;
  http::request<http::empty_body> m_request;  // a request with a body is refused before it fills any memory
  std::shared_ptr<const std::string> m_page;
  http::response<http::span_body<const char>> m_response;
  std::optional<http::response_serializer<http::span_body<const char>>> m_serializer;
  std::deque<std::string> m_waiting;
  std::size_t m_waitingBytes = 0;
  int m_peer = 0;
  bool m_isEnding = false;
};

tcp::acceptor Listen(asio::io_context& io, const std::string& address, std::uint16_t port) try {
  return {io, {asio::ip::make_address(address), port}};
} catch (const std::exception& fault) {
  throw std::runtime_error("Can't listen at " + address + ":" + std::to_string(port) + ": " + fault.what());
}

}  // namespace

class WebServer::Listener : public std::enable_shared_from_this<Listener> {
 public:
  Listener(engine::Server& server, tcp::acceptor acceptor)
      : m_shared(std::make_shared<Shared>(Shared{&server})), m_acceptor(std::move(acceptor)),
        m_pause(m_acceptor.get_executor()) {
    auto& sockets = m_shared->sockets;
    server.send = [&sockets](int peer, engine::Packet packet) {
      if (const auto socket = sockets.find(peer); socket != sockets.end())
        socket->second->Send(std::move(packet.bytes));
    };
    server.drop = [&sockets](int peer) {
      if (const auto socket = sockets.extract(peer); !socket.empty()) socket.mapped()->Close();
    };
    server.addressOf = [&sockets](int peer) { return sockets.at(peer)->Address(); };
  }

  void Accept() {
    m_acceptor.async_accept([self = shared_from_this()](Error error, tcp::socket socket) {
      if (error == asio::error::operation_aborted) return;
      if (error) return self->AcceptLater();  // maybe too many files are open
      // Without this the second of two short messages waits 40 ms for the answer to the first.
      socket.set_option(tcp::no_delay(true), error);
      const auto session = std::make_shared<Session>(self->m_shared, std::move(socket));
      if (!session->IsOneTooMany()) session->ReadRequest();
      self->Accept();
    });
  }

  void Stop() {
    m_acceptor.close();
    m_pause.cancel();
    m_shared->server->send = nullptr;
    m_shared->server->drop = nullptr;
    m_shared->server->addressOf = nullptr;
    m_shared->server = nullptr;
    m_shared->sockets.clear();
  }

 private:
  void AcceptLater() {
    m_pause.expires_after(std::chrono::milliseconds(100));
    m_pause.async_wait([self = shared_from_this()](Error error) {
      if (!error) self->Accept();
    });
  }

  const std::shared_ptr<Shared> m_shared;
  tcp::acceptor m_acceptor;
  asio::steady_timer m_pause;
};

WebServer::WebServer(asio::io_context& io, engine::Server& server, const std::string& address, std::uint16_t port)
    : m_listener(std::make_shared<Listener>(server, Listen(io, address, port))) {
  m_listener->Accept();
}

WebServer::~WebServer() { m_listener->Stop(); }

}  // namespace backend
