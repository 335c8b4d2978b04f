#include <sys/resource.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/signal_set.hpp>
#include <chrono>
#include <csignal>
#include <iostream>
#include <map>
#include <stdexcept>
#include <thread>

#include "backend/meta/MetaServer.h"
#include "backend/rooms/RoomServer.h"
#include "backend/sockets/EnetServer.h"
#include "backend/sockets/WebServer.h"
#include "engine/core/Files.h"
#include "engine/core/PlainText.h"

namespace {

constexpr auto Help = R"(backend: the meta server and the room server, for other processes
  --port 8080          HTTP and WebSocket of the meta server
  --rooms 7777         ENet of the room server
  --address 127.0.0.1  where both listen; 0.0.0.0 lets other machines in
  --account player     what new players get: new, player, regular or veteran
  --countdown 3        seconds before a match
  --content DIR        what the content build has written (build/content)
  --data DIR           where profiles are kept (~/.local/share/cinderholt/backend)
)";

using Flags = std::map<std::string, std::string, std::less<>>;

Flags ReadFlags(int count, char** words) {
  Flags flags{{"port", "8080"},
              {"rooms", "7777"},
              {"address", "127.0.0.1"},
              {"account", "player"},
              {"countdown", "3"},
              {"content", "build/content"},
              {"data", engine::UserDataHome() / "cinderholt/backend"}};
  for (int i = 1; i < count; i += 2) {
    const std::string_view word = words[i];
    const auto flag = word.starts_with("--") ? flags.find(word.substr(2)) : flags.end();
    if (flag == flags.end() || i + 1 == count) throw std::invalid_argument(Help);
    flag->second = words[i + 1];
  }
  return flags;
}

template <class T> T Number(const Flags& flags, std::string_view name) {
  const std::optional<T> number = engine::ReadNumber<T>(flags.find(name)->second);
  if (!number) throw std::invalid_argument(Help);
  return *number;
}

// Each connection is a file, and the usual limit is 1,024.
void AllowManyFiles() {
  rlimit files;
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

void Run(const Flags& flags) {
  using namespace std::chrono;
  constexpr auto longestWait = 20ms;
  const auto start = steady_clock::now();
  const auto now = [&] { return duration<double>(steady_clock::now() - start).count(); };
  const auto utc = [] { return duration<double>(system_clock::now().time_since_epoch()).count(); };

  AllowManyFiles();
  boost::asio::io_context io, roomIo;
  backend::MetaServer meta({.content = flags.at("content"),
                            .data = flags.at("data"),
                            .account = flags.at("account"),
                            .countdown = Number<std::uint16_t>(flags, "countdown"),
                            .seed = static_cast<std::uint64_t>(utc())});
  backend::RoomServer rooms;
  rooms.closed = [&](const std::string& room) { post(io, [&meta, room] { meta.HideBattle(room); }); };
  const std::string& address = flags.at("address");
  const backend::WebServer web(io, meta, address, Number<std::uint16_t>(flags, "port"));
  backend::EnetServer enet(roomIo, rooms, address, Number<std::uint16_t>(flags, "rooms"));

  bool isEnding = false;
  boost::asio::signal_set signals(io, SIGINT, SIGTERM);
  // A server that was started with nohup goes on when its terminal is closed.
  if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) signals.add(SIGHUP);
  signals.async_wait([&](auto, int) { isEnding = true; });
  // Battles have a thread of their own, so that they and the players who sign in don't delay each other.
  const std::jthread battles([&](const std::stop_token& end) {
    while (!end.stop_requested()) {
      rooms.Step(now(), utc());
      enet.Step();
      roomIo.run_for(longestWait);
    }
  });
  std::cout << "ready" << std::endl;
  while (!isEnding) {
    meta.Step(now(), utc());
    io.run_for(longestWait);  // returns after that time, however much there is to do
  }
}

}  // namespace

int main(int count, char** words) {
  if (count == 2 && std::string_view(words[1]) == "--help") {
    std::cout << Help;
    return 0;
  }
  try {
    Run(ReadFlags(count, words));
    return 0;
  } catch (const std::exception& fault) {
    std::cerr << fault.what() << '\n';
    return 1;
  }
}
