#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "engine/net/links/Links.h"
#include "engine/net/links/ThreadedLink.h"

namespace engine {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using Error = boost::system::error_code;
using PlainStream = beast::tcp_stream;
using SecureStream = beast::ssl_stream<beast::tcp_stream>;

template <class Stream> class WebSocketLink final : public ThreadedLink {
 public:
  explicit WebSocketLink(const Url& url) : m_url(url), m_socket(MakeSocket()), m_farewell(m_io) {
    m_thread = std::thread([this] { Run(); });
  }
  ~WebSocketLink() override {
    m_isGivenUp = true;
    asio::post(m_io, [this] { SayGoodbye(); });
    m_thread.join();
  }

  // A WebSocket has one channel: everything arrives, in order.
  void Send(Packet packet) override {
    asio::post(m_io, [this, bytes = std::move(packet.bytes)]() mutable {
      m_waiting.push_back(std::move(bytes));
      if (m_waiting.size() == 1) Write();
    });
  }

 private:
  static constexpr bool IsSecure = std::is_same_v<Stream, SecureStream>;
  static constexpr std::size_t LongestMessage = 16 << 20;
  static constexpr auto ConnectPatience = std::chrono::seconds(15);

  std::string Port() const { return !m_url.port.empty() ? m_url.port : IsSecure ? "443" : "80"; }

  websocket::stream<Stream> MakeSocket() {
    if constexpr (IsSecure) {
      m_secrets.set_default_verify_paths();
      m_secrets.set_verify_mode(asio::ssl::verify_peer);
      return websocket::stream<Stream>(m_io, m_secrets);
    } else {
      return websocket::stream<Stream>(m_io);
    }
  }

  void Run() {
    const auto places = LookUp([host = m_url.host, port = Port()] {
      asio::io_context io;
      Error notFound;
      return asio::ip::tcp::resolver(io).resolve(host, port, notFound);
    });
    if (!places) return;
    places->empty() ? Fail() : Connect(*places);
    m_io.run();
  }

  void Connect(const asio::ip::tcp::resolver::results_type& places) {
    auto& tcp = beast::get_lowest_layer(m_socket);
    tcp.expires_after(ConnectPatience);
    tcp.async_connect(places, [this](Error error, auto) {
      if (error) return Fail();
      // Without this the second of two short messages waits 40 ms for the answer to the first.
      beast::get_lowest_layer(m_socket).socket().set_option(asio::ip::tcp::no_delay(true));
      if constexpr (IsSecure) {
        SSL_set_tlsext_host_name(m_socket.next_layer().native_handle(), m_url.host.c_str());
        m_socket.next_layer().set_verify_callback(asio::ssl::host_name_verification(m_url.host));
        m_socket.next_layer().async_handshake(asio::ssl::stream_base::client,
                                              [this](Error refused) { refused ? Fail() : Upgrade(); });
      } else {
        Upgrade();
      }
    });
  }

  void Upgrade() {
    m_socket.set_option(websocket::stream_base::timeout{ConnectPatience, websocket::stream_base::none(), false});
    m_socket.read_message_max(LongestMessage);
    m_socket.async_handshake(m_url.host + ":" + Port(), m_url.target, [this](Error error) {
      if (error) return Fail();
      beast::get_lowest_layer(m_socket).expires_never();
      m_isOpen = true;
      Become(State::Open);
      Read();
      if (!m_waiting.empty()) Write();
    });
  }

  void Read() {
    m_socket.async_read(m_buffer, [this](Error error, auto) {
      if (error) return End(error);
      Deliver({Channel::Ordered, beast::buffers_to_string(m_buffer.data())});
      m_buffer.consume(m_buffer.size());
      Read();
    });
  }

  void Write() {
    if (!m_isOpen) return;
    m_socket.async_write(asio::buffer(m_waiting.front()), [this](Error error, auto) {
      if (error) return End(error);
      m_waiting.pop_front();
      if (!m_waiting.empty()) {
        Write();
      } else if (m_isEnding) {
        Close();
      }
    });
  }

  void End(Error error) {
    m_isOpen = false;
    // A protocol error is the other side's nonsense; everything else is a connection that went away.
    const bool isNonsense =
        error != websocket::error::closed && error.category() == make_error_code(websocket::error::closed).category();
    Become(isNonsense ? State::Broken : State::Ended);
    if (m_isEnding) m_io.stop();
  }

  void Fail() {
    Become(State::Broken);
    if (m_isEnding) m_io.stop();
  }

  void SayGoodbye() {
    if (!m_isOpen) return m_io.stop();
    m_isEnding = true;
    m_farewell.expires_after(std::chrono::milliseconds(FarewellMs));
    m_farewell.async_wait([this](Error) { m_io.stop(); });
    if (m_waiting.empty()) Close();
  }

  void Close() {
    m_socket.async_close(websocket::close_code::normal, [this](Error) { m_io.stop(); });
  }

  const Url m_url;
  // From here on all members belong to the link's thread. The game only posts work to m_io.
  asio::io_context m_io;
  asio::ssl::context m_secrets{asio::ssl::context::tls_client};
  websocket::stream<Stream> m_socket;
  asio::steady_timer m_farewell;
  beast::flat_buffer m_buffer;
  std::deque<std::string> m_waiting;
  bool m_isOpen = false, m_isEnding = false;
  std::thread m_thread;
};

}  // namespace

std::unique_ptr<Link> OpenWebSocket(const Url& url) { return std::make_unique<WebSocketLink<PlainStream>>(url); }
std::unique_ptr<Link> OpenSecureWebSocket(const Url& url) { return std::make_unique<WebSocketLink<SecureStream>>(url); }

}  // namespace engine
