#include "engine/net/Http.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/testing/TestScene.h"

namespace engine {

namespace {

using namespace std::chrono_literals;

// A server of plain sockets, because a correct one can't be silent, slow or hang up in the middle.
class OddServer {
 public:
  OddServer() {
    m_socket = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    if (bind(m_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_socket, 8) != 0) std::abort();
    getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    m_thread = std::thread([this] { Run(); });
  }
  ~OddServer() {
    m_isEnding = true;
    shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    close(m_socket);
  }

  std::string url;
  std::atomic<bool> hasClientLeft = false;

 private:
  void Run() {
    for (int client = 0; (client = accept(m_socket, nullptr, nullptr)) >= 0; close(client)) Serve(client);
  }

  void Serve(int client) {
    std::string request;
    char bytes[4096];
    while (request.find("\r\n\r\n") == request.npos) {
      const ssize_t size = read(client, bytes, sizeof bytes);
      if (size <= 0) return;
      request.append(bytes, static_cast<std::size_t>(size));
    }
    const auto is = [&](std::string_view path) { return request.find(path) == request.find(' ') + 1; };
    const auto say = [&](std::string_view text) { return send(client, text.data(), text.size(), MSG_NOSIGNAL) > 0; };
    if (is("/hello")) {
      say("HTTP/1.1 200 OK\r\nX-Kind: test\r\nContent-Length: 5\r\nConnection: close\r\n\r\nhello");
    } else if (is("/moved")) {
      say("HTTP/1.1 302 Found\r\nLocation: /hello\r\nContent-Length: 4\r\nConnection: close\r\n\r\ngone");
    } else if (is("/file")) {
      say("HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    } else if (is("/none")) {
      say("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\nConnection: close\r\n\r\nnone");
    } else if (is("/echo")) {
      say("HTTP/1.1 201 Created\r\nConnection: close\r\n\r\n" + request.substr(request.find("\r\n\r\n") + 4));
    } else if (is("/mirror")) {
      say("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + request);
    } else if (is("/trickle")) {  // lasts longer than four times the client's patience, in short pieces
      say("HTTP/1.1 200 OK\r\nContent-Length: 15000\r\nConnection: close\r\n\r\n");
      for (int i = 0; i < 30; ++i) std::this_thread::sleep_for(150ms), say(std::string(500, 'x'));
    } else if (is("/endless")) {  // until the client leaves
      for (bool isThere = say("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n"); isThere && !m_isEnding;
           isThere = say("x")) {
        std::this_thread::sleep_for(50ms);
      }
    } else if (is("/half")) {
      say("HTTP/1.1 200 OK\r\nContent-Length: 100\r\nConnection: close\r\n\r\nhalf");
    } else {  // silence, until the client leaves or the test ends
      timeval patience{.tv_usec = 20000};
      setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
      while (!m_isEnding && !hasClientLeft) hasClientLeft = read(client, bytes, sizeof bytes) == 0;
    }
  }

  int m_socket;
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};

struct HttpTest : testing::Test {
  // Sends a request, and writes down everything that is known of its answer.
  std::string Ask(const std::string& url, HttpSettings settings = {}) {
    hasSeenAPart = false;
    const HttpRequest request(url, std::move(settings));
    EXPECT_FALSE(request.IsDone());
    for (int i = 0; i < 10000 && !request.IsDone(); ++i) {
      hasSeenAPart |= request.Progress() > 0 && request.Progress() < 1;
      scene.Frames(), std::this_thread::sleep_for(2ms);
    }
    const char* faults[] = {"", " network", " timeout"};
    return std::to_string(request.Status()) + faults[static_cast<int>(request.Failed())] + " " + request.Body() +
           (request.Failed() == HttpRequest::Fault::None ? " " + request.Error() : "");
  }
  TestScene scene;
  OddServer server;
  bool hasSeenAPart = false;
};

TEST_F(HttpTest, AnswersAndFaults) {
  EXPECT_EQ(Ask(server.url + "/hello"), "200 hello ");
  EXPECT_EQ(Ask(server.url + "/moved"), "200 hello ");
  EXPECT_EQ(Ask(server.url + "/none"), "404 none 404 Not Found");
  EXPECT_EQ(Ask(server.url + "/echo", {.method = "POST", .body = FormBody({{"näme", "a b"}, {"x", "&"}})}),
            "201 n%C3%A4me=a%20b&x=%26 ");
  const std::string asked = Ask(server.url + "/mirror", {.method = "POST", .headers = {{"X-Kind", "test"}}});
  EXPECT_NE(asked.find("X-Kind: test\r\n"), asked.npos) << asked;
  EXPECT_NE(asked.find("Content-Length: 0\r\n"), asked.npos) << "or servers refuse it: " << asked;
  EXPECT_EQ(Ask(server.url + "/trickle", {.patience = 1}), "200 " + std::string(15000, 'x') + " ");
  EXPECT_TRUE(hasSeenAPart) << "a bar shows how much is there";
  EXPECT_EQ(Ask(server.url + "/silence", {.patience = 0.4f}), "0 timeout ");
  EXPECT_EQ(Ask(server.url + "/endless", {.patience = 0.1f}).substr(0, 11), "200 timeout");
  EXPECT_EQ(Ask(server.url + "/half").substr(0, 11), "200 network");
  EXPECT_EQ(Ask(server.url + "/hello", {.most = 4}).substr(0, 11), "200 network") << "more than one wants";
  EXPECT_EQ(Ask(server.url + "/file").substr(0, 11), "302 network") << "only http and https";
  EXPECT_EQ(Ask("file:///etc/hostname"), "0 network ");
  EXPECT_EQ(Ask("http://127.0.0.1:1/"), "0 network ");
  EXPECT_EQ(Ask("server://nobody/x"), "0 network ");
}

TEST_F(HttpTest, ARequestThatEndsIsGivenUp) {
  {
    const HttpRequest request(server.url + "/silence");
    std::this_thread::sleep_for(100ms);
  }
  for (int i = 0; i < 10000 && !server.hasClientLeft; ++i) std::this_thread::sleep_for(2ms);
  EXPECT_TRUE(server.hasClientLeft);
}

}  // namespace

}  // namespace engine
