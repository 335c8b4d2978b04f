#include <gmock/gmock.h>
#include <sys/resource.h>

#include <filesystem>
#include <functional>
#include <set>
#include <thread>

#include "backend/testing/Process.h"
#include "backend/testing/Ways.h"
#include "engine/core/Files.h"
#include "engine/net/Http.h"
#include "engine/net/Link.h"
#include "engine/net/Room.h"
#include "engine/net/SocketIo.h"
#include "engine/net/Wire.h"
#include "engine/net/links/Enet.h"
#include "engine/testing/TestScene.h"

namespace backend {

namespace {

using engine::Room;
using engine::Servers;
using testing::HasSubstr;
using namespace std::chrono_literals;

const std::string Peers = "backend/testing/peers/";

TEST(Process, TellsHowItHasEndedUnlessItWasToldTo) {
  constexpr std::pair<const char*, const char*> Ends[] = {{"exit 3", "ended with code 3: "},
                                                          {"kill -9 $$", "ended by the signal Killed: "},
                                                          {"echo there; exec sleep 100", "there"}};
  for (const auto& [end, told] : Ends) {
    std::string heard;
    {
      Process program({"sh", "-c", "echo alas >&2; " + std::string(end)},
                      [&](const std::string& line) { heard += line; });
      program.Hear("there");
    }
    EXPECT_THAT(heard, testing::StartsWith(told));
    EXPECT_EQ(heard.ends_with("\nalas\n"), heard != "there") << "with its last words";
  }
}

// The program itself, and clients in other processes or in this one.
struct BackendTest : testing::Test {
  BackendTest() {
    setenv("ASAN_OPTIONS", "quarantine_size_mb=1", 1);  // else AddressSanitizer would keep memory that has been freed
    Start();
  }
  void Start(std::vector<std::string> words = {}) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "backend/backend";
    // Tests that were started with nohup ignore the end of a terminal, and so would this program.
    words.insert(words.begin(), {"env", "--default-signal=HUP", program, "--port", web, "--rooms", rooms, "--content",
                                 content, "--data", folder.Path(), "--countdown", "0"});
    backend = std::make_unique<Process>(words);
    ASSERT_EQ(backend->Hear("ready"), "ready");
  }

  const std::string web = std::to_string(FreePort(SOCK_STREAM)), rooms = std::to_string(FreePort(SOCK_DGRAM));
  const engine::TemporaryFolder folder;
  std::filesystem::path content = "backend/testing/content";
  std::unique_ptr<Process> backend;
};

// Runs frames in real time until `holds` is true.
template <class F> bool Until(engine::TestScene& scene, F holds, double limitSeconds = 30) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(limitSeconds);
  while (!holds()) {
    if (std::chrono::steady_clock::now() > end) return false;
    scene.Frames();
    std::this_thread::sleep_for(5ms);
  }
  return true;
}

TEST_F(BackendTest, TheReferenceClientBuysAndPlaysAndFindsItsWeaponAgainAfterAKill) {
  const std::string signIn = R"(auth_platform {"tp":"DeviceId","lg":"a_"})";
  Process client({"node", Peers + "client.js", "http://127.0.0.1:" + web});
  ASSERT_THAT(client.Hear("connected"), HasSubstr("connected")) << "run tools/install-tests first";
  client.Say(signIn);
  EXPECT_THAT(client.Hear("player_init"), HasSubstr(R"("n":"Ann")"));
  client.Say(R"(player_set_wpngrade {"i":11,"pi":10})"), client.Say(R"(player_set_wpnbuy {"i":30,"pi":11})");
  EXPECT_EQ(client.Hear("weapon_new"), R"(weapon_new {"i":3})");
  client.Say(R"(player_set_wpnbuy {"i":50,"pi":10})");
  EXPECT_EQ(client.Hear("error"), R"(error {"tp":"err_nolevel","i":50,"s":""})");
  client.Say("battle_trystart {}");
  EXPECT_THAT(client.Hear("match_create"), HasSubstr(R"("sn":"BattleScene_Foundry")"));

  const auto isStored = [&] {
    return engine::ReadFile(folder.Path() / "profiles/10001.json").value_or("").find(R"("i": 3)") != std::string::npos;
  };
  for (int tries = 0; tries < 50 && !isStored(); ++tries) std::this_thread::sleep_for(100ms);
  backend->End(SIGKILL), Start();
  Process again({"node", Peers + "client.js", "http://127.0.0.1:" + web});
  again.Hear("connected");
  again.Say(signIn);
  EXPECT_THAT(again.Hear("player_init"), HasSubstr(R"({"i":3,"e":0,"s":""}])"));
}

TEST_F(BackendTest, ThisMachineMayMakeAsManyNewPlayersAsItLikes) {
  Process client({"node", Peers + "client.js", "http://127.0.0.1:" + web});
  for (int i = 0; i < 320; ++i) {
    std::this_thread::sleep_for(6ms);  // a client that says more than 200 things a second isn't heard
    client.Say(R"(auth_platform {"tp":"DeviceId","lg":"new )" + std::to_string(i) + "\"}");
    ASSERT_THAT(client.Hear("player_init"), HasSubstr("player_init")) << i;
  }
}

// Debian gives a machine's own name the address 127.0.1.1, from where the server doesn't answer.
TEST_F(BackendTest, ItsOwnMachineMayCallItByName) {
  engine::TestScene scene;
  Servers::Set("rooms", "enet://127.0.1.1:" + rooms);
  bool hasCome = false;
  Room::Current().CameToLounge += [&] { hasCome = true; };
  Room::Current().Connect("1");
  EXPECT_TRUE(Until(
      scene, [&] { return hasCome; }, 10));
}

// Tries to take the server's port at another address: that fails only if the server listens at all addresses.
TEST_F(BackendTest, OtherMachinesAreLetInOnlyIfItIsToldTo) {
  for (const bool isOpen : {false, true}) {
    if (isOpen) backend->End(SIGKILL), Start({"--address", "0.0.0.0"});
    for (const auto& [kind, port] : {std::pair(SOCK_STREAM, web), {SOCK_DGRAM, rooms}}) {
      sockaddr_in another = Address(std::stoi(port));
      another.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 1);
      const int socket = ::socket(AF_INET, kind, 0);
      EXPECT_EQ(bind(socket, reinterpret_cast<const sockaddr*>(&another), sizeof another) != 0, isOpen) << port;
      close(socket);
    }
  }
}

TEST_F(BackendTest, AKilledHostIsReplacedWithinSixSeconds) {
  const pid_t host = fork();
  if (host == 0) {
    engine::TestScene scene;
    Servers::Set("rooms", "enet://127.0.0.1:" + rooms);
    Room& room = Room::Current();
    room.CameToLounge += [&] { room.Create("r", {}); };
    room.Connect("1");
    Until(
        scene, [] { return false; }, 30);
    _exit(0);
  }
  engine::TestScene scene;
  Servers::Set("rooms", "enet://127.0.0.1:" + rooms);
  Room& room = Room::Current();
  room.Connect("1");
  EXPECT_TRUE(Until(scene, [&] { return room.Join("r") || room.Now() == Room::State::Inside; }));
  EXPECT_TRUE(Until(scene, [&] { return room.Now() == Room::State::Inside || (room.Join("r"), false); }));
  EXPECT_FALSE(room.IsMaster());
  kill(host, SIGKILL);
  waitpid(host, nullptr, 0);
  const auto killed = std::chrono::steady_clock::now();
  EXPECT_TRUE(Until(scene, [&] { return room.IsMaster(); }));
  EXPECT_LT(std::chrono::steady_clock::now() - killed, 6s);

  int cause = 0;
  room.Lost += [&](int why) { cause = why; };
  backend->End(SIGHUP);  // its terminal was closed
  EXPECT_TRUE(Until(
      scene, [&] { return cause != 0; }, 3))
      << "it saves profiles and says goodbye, instead of just ending";
  EXPECT_EQ(cause, 1040);
}

// The client raises 20 events a second, which the server sends back. The connection loses some, and lets nothing
// through for three seconds.
TEST_F(BackendTest, ABadWayNeitherStopsNorDoublesAnything) {
  engine::TestScene scene;
  BadWay way(std::stoi(rooms));
  Servers::Set("rooms", "enet://127.0.0.1:" + std::to_string(way.port));
  Room& room = Room::Current();
  room.CameToLounge += [&] { room.Create("r", {}); };
  std::string sent, heard;
  room.Raised += [&](std::uint8_t, const engine::NetValues& content, const engine::Caller&) {
    heard += std::to_string(std::get<std::int32_t>(content.at(0))) + " ";
  };
  room.Connect("1");
  ASSERT_TRUE(Until(scene, [&] { return room.Now() == Room::State::Inside; }));
  for (int i = 0; i < 120; ++i) {
    way.loss = i >= 20 && i < 80 ? 1.f : 0.05f;
    room.Raise(1, engine::To::AllInOrder, {i}), sent += std::to_string(i) + " ";
    Until(
        scene, [] { return false; }, 0.05);
  }
  EXPECT_TRUE(Until(scene, [&] { return heard.size() >= sent.size(); }));
  EXPECT_EQ(heard, sent);
}

void Send(ENetPeer* client, std::string bytes) {
  engine::SendOverEnet(client, {engine::Channel::Ordered, std::move(bytes)});
}

// Connects `count` clients that misbehave for ten seconds. Tells how many were let in.
std::size_t Besiege(const std::string& rooms, std::size_t count, const std::function<void(ENetPeer*)>& begin,
                    const std::function<void(ENetPeer*)>& goOn) {
  engine::StartEnet();
  const std::unique_ptr<ENetHost, decltype(&enet_host_destroy)> host(engine::CreateEnetHost(nullptr, count),
                                                                     enet_host_destroy);
  host->incomingBandwidth = 1;  // the clients read slowly
  ENetAddress server{.port = static_cast<std::uint16_t>(std::stoi(rooms))};
  enet_address_set_host(&server, "127.0.0.1");
  for (std::size_t i = 0; i < count; ++i) enet_host_connect(host.get(), &server, engine::EnetChannels, 0);
  std::set<ENetPeer*> clients;
  std::size_t letIn = 0;
  for (const auto end = std::chrono::steady_clock::now() + 10s; std::chrono::steady_clock::now() < end;) {
    ENetEvent event;
    while (enet_host_service(host.get(), &event, 1) > 0) {
      if (event.type == ENET_EVENT_TYPE_RECEIVE) engine::TakeFromEnet(event);
      if (event.type == ENET_EVENT_TYPE_DISCONNECT) clients.erase(event.peer);
      if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
      Send(event.peer, MakePacket(engine::Op::Hello, std::string("1")));
      begin(event.peer);
      clients.insert(event.peer);
      ++letIn;
    }
    for (ENetPeer* client : clients) goOn(client);
    std::this_thread::sleep_for(5ms);  // a client that says more than is allowed isn't heard any longer
  }
  for (ENetPeer* client : clients) enet_peer_disconnect_now(client, 0);
  return letIn;
}

#ifdef SANITIZED
constexpr std::size_t Megabytes = 150;  // AddressSanitizer takes its share
#else
constexpr std::size_t Megabytes = 100;
#endif

// Whoever leaves out one packet and sends on makes the server keep all that follows.
TEST_F(BackendTest, WhatNeverBecomesCompleteFillsNoMemory) {
  const auto leaveOne = [](ENetPeer* client) { ++client->channels[0].outgoingReliableSequenceNumber; };
  const auto goOn = [](ENetPeer* client) {
    if (enet_list_empty(&client->outgoingCommands)) Send(client, std::string(200'000, 'x'));
  };
  EXPECT_EQ(Besiege(rooms, 40, leaveOne, goOn), 40u);
  EXPECT_LT(backend->Memory(), Megabytes << 20);
}

// Clients enter a room again and again, and hardly read what they are told each time: all that the room keeps.
TEST_F(BackendTest, WhatNobodyReadsFillsNoMemory) {
  const auto stays = [](ENetPeer* client) { return client == client->host->peers; };
  const auto enter = [](ENetPeer* client) {
    Send(client, MakePacket(engine::Op::Enter, static_cast<std::uint8_t>(engine::Enter::JoinOrCreate), std::string("r"),
                            std::uint8_t{0}, true, true, engine::Bytes{}, std::string("Eve"), engine::Bytes{}));
  };
  const auto begin = [&](ENetPeer* client) {
    enter(client);
    if (stays(client))
      Send(client, MakePacket(engine::Op::Event, 0, static_cast<std::uint8_t>(engine::To::OthersKept), engine::Actor{},
                              std::uint8_t{9}, engine::Bytes(200'000)));
  };
  const auto comeAgain = [&](ENetPeer* client) {
    if (!stays(client)) Send(client, MakePacket(engine::Op::Leave)), enter(client);
  };
  EXPECT_EQ(Besiege(rooms, 10, begin, comeAgain), 10u);
  EXPECT_LT(backend->Memory(), Megabytes << 20);

  engine::TestScene scene;
  Servers::Set("rooms", "enet://127.0.0.1:" + rooms);
  Room& room = Room::Current();
  room.CameToLounge += [&] { room.JoinOrCreate("r", {}); };
  room.Connect("1");
  EXPECT_TRUE(Until(
      scene, [&] { return room.Now() == Room::State::Inside && room.Players().size() == 1; }, 10))
      << "and nobody stays behind whom the server has dropped";
}

// Opens a connection, sends the request and gives the socket.
int Ask(const std::string& port, std::string_view request) {
  const int reader = socket(AF_INET, SOCK_STREAM, 0), little = 2048;
  const sockaddr_in server = Address(std::stoi(port));
  setsockopt(reader, SOL_SOCKET, SO_RCVBUF, &little, sizeof little);
  EXPECT_EQ(connect(reader, reinterpret_cast<const sockaddr*>(&server), sizeof server), 0);
  send(reader, request.data(), request.size(), MSG_NOSIGNAL);
  return reader;
}
bool IsAnswered(int reader) {
  char first;
  return recv(reader, &first, 1, 0) == 1;
}

TEST_F(BackendTest, APageIsThereOnceHoweverManyReadIt) {
  std::filesystem::copy(content, folder.Path() / "content", std::filesystem::copy_options::recursive);
  content = folder.Path() / "content";
  engine::WriteFile(content / "remote/page", std::string(1 << 18, 'x'));
  backend->End(SIGKILL), Start();
  rlimit files;
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  std::vector<int> readers;
  for (int i = 0; i < 1001; ++i) readers.push_back(Ask(web, "GET /page HTTP/1.1\r\n\r\n"));
  EXPECT_TRUE(IsAnswered(readers[999]));
  EXPECT_FALSE(IsAnswered(readers[1000])) << "more than anybody needs";
  EXPECT_LT(backend->Memory(), Megabytes << 20);
  for (const int reader : readers) close(reader);
  bool isHeardAgain = false;
  for (int tries = 0; tries < 200 && !isHeardAgain; ++tries) {
    std::this_thread::sleep_for(10ms);
    const int next = Ask(web, "GET /page HTTP/1.1\r\n\r\n");
    isHeardAgain = IsAnswered(next);
    close(next);
  }
  EXPECT_TRUE(isHeardAgain) << "once those have gone";
}

TEST_F(BackendTest, PagesAreWholeAndWhatIsNotThereIsNone) {
  engine::TestScene scene;
  const auto get = [&](const std::string& path) {
    const engine::HttpRequest request("http://127.0.0.1:" + web + path);
    Until(scene, [&] { return request.IsDone(); });
    return std::pair(request.Status(), request.Body());
  };
  EXPECT_EQ(get("/locales/en.json"), std::pair(200, engine::ReadFile(content / "remote/locales/en.json").value()));
  EXPECT_EQ(get("/locales/xx.json").first, 404);
}

TEST_F(BackendTest, NobodyWaitsForWhatARequestBringsAlong) {
  const int reader = Ask(web, "POST /status/ HTTP/1.1\r\nContent-Length: 1000000\r\n\r\nx");
  EXPECT_FALSE(IsAnswered(reader));
  close(reader);
}

class ReferenceServer : public testing::TestWithParam<const char*> {};

TEST_P(ReferenceServer, TalksWithOurClient) {
  const std::string port = std::to_string(FreePort(SOCK_STREAM));
  auto server = std::make_unique<Process>(std::vector<std::string>{"node", Peers + "server.js", GetParam(), port});
  ASSERT_THAT(server->Hear("ready"), HasSubstr("ready")) << "run tools/install-tests first";
  engine::TestScene scene;
  engine::SocketIo client;
  std::string story;
  client.Opened += [&] {
    story += "opened; ";
    client.Emit("hello", R"({"name":"Zoë"})");
  };
  client.Received += [&](const std::string& name, const std::string& json) { story += name + " " + json + "; "; };
  client.Lost += [&](bool isError) { story += isError ? "error; " : "closed; "; };
  const auto until = [&](std::string_view end) {
    return Until(scene, [&] { return client.Dispatch(), story.ends_with(end); });
  };
  const std::string url = "ws://127.0.0.1:" + port + "/socket.io/?EIO=4&transport=websocket";

  client.Open(url);
  EXPECT_TRUE(until("opened; ")) << story;
  EXPECT_EQ(server->Hear("hello"), R"(hello {"name":"Zoë"})");
  Until(
      scene, [&] { return client.Dispatch(), false; }, 3);  // long enough for many pings
  server->Say(R"(player {"id":"ж"})");
  EXPECT_TRUE(until(R"(player {"id":"ж"}; )")) << story;
  server->Say("disconnect");
  EXPECT_TRUE(until("disconnect {}; ")) << story;
  EXPECT_FALSE(client.IsConnected());

  story.clear();
  client.Open(url);
  until("opened; ");
  client.Close();
  EXPECT_THAT(server->Hear("disconnected"), HasSubstr("disconnected"));
  story.clear();
  client.Open(url);
  until("opened; ");
  server.reset();
  EXPECT_TRUE(until("closed; ")) << story;
  client.Open(url);
  EXPECT_TRUE(until("error; ")) << story;
}
INSTANTIATE_TEST_SUITE_P(Versions, ReferenceServer, testing::Values("socket.io", "socket.io-2"));

}  // namespace

}  // namespace backend
