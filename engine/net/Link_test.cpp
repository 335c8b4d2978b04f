#include "engine/net/Link.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "engine/net/Http.h"
#include "engine/net/links/ThreadedLink.h"
#include "engine/testing/TestScene.h"

using namespace std::chrono_literals;

// As on a phone that has just lost its network: the search for the host "lost" gets no answer for a long time.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* wanted, addrinfo** found) {
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (host && host == std::string_view("lost")) {
    std::this_thread::sleep_for(20s);
    return EAI_AGAIN;
  }
  return real(host, service, wanted, found);
}

namespace engine {

namespace {

TEST(Link, NobodyWaitsForAHostThatIsStillLookedFor) {
  for (const char* address : {"enet://lost:7777", "ws://lost/", "wss://lost/", "https://lost/"}) {
    const auto start = std::chrono::steady_clock::now();
    {
      TestScene scene;
      const std::unique_ptr<Link> link = Link::Open(address);
      std::this_thread::sleep_for(100ms);
      EXPECT_EQ(link->Now(), Link::State::Opening);
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, 5s) << address;
  }
}

// A link whose other side says one thing and leaves.
struct Farewell : ThreadedLink {
  Farewell() { Become(State::Open), Deliver({.bytes = "full"}), Become(State::Ended); }
  void Send(Packet) override {}
};

TEST(Link, EndsOnceTheLastWordIsHeard) {
  Farewell link;
  EXPECT_EQ(link.Now(), Link::State::Open);
  EXPECT_EQ(link.Receive()->bytes, "full");
  EXPECT_EQ(link.Now(), Link::State::Ended);
}

TEST(Link, WaitsWithoutWork) {
  const TestScene scene;
  const HttpRequest request("http://lost/");
  for (const char* address : {"enet://127.0.0.1:9", "ws://lost/"}) {
    const std::unique_ptr<Link> link = Link::Open(address);
    link->Send({}), link->Flush();
    const std::clock_t start = std::clock();
    std::this_thread::sleep_for(300ms);
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC / 8) << address;
  }
}

TEST(Http, NobodyWaitsForAHostThatIsStillLookedFor) {
  const auto start = std::chrono::steady_clock::now();
  {
    TestScene scene;
    const HttpRequest request("http://lost/");
    std::this_thread::sleep_for(100ms);
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, 5s);
}

}  // namespace

}  // namespace engine
