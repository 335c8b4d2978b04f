#include "backend/meta/MetaServer.h"
#include "engine/core/Files.h"
#include "engine/testing/Fuzz.h"

namespace backend {

namespace {

using engine::Channel;
using engine::FuzzInput;

constexpr const char* Commands[] = {
    "auth_platform",     "player_set_name",        "player_set_avatar",  "player_set_skin",    "player_set_ability",
    "player_set_weapon", "player_swap_weapon",     "player_set_wpnskin", "player_set_wpnbuy",  "player_set_wpngrade",
    "shop_buy",          "player_event",           "daily_collect",      "tutor_step",         "lobby_join",
    "battle_trystart",   "battle_trystart_custom", "battle_ready",       "battle_join",        "battle_leaveMatch",
    "battle_result",     "battle_room_hide",       "room_enter_error",   "battle_master_chng", "player_get"};

Json MakeValue(FuzzInput& input, int depth) {
  switch (input.Below(depth > 0 ? 8 : 6)) {
    case 0: return input.Below(60);
    case 1: return input.Below(2) == 1 ? -1e300 : 9e18;
    case 2: return input.Below(2) == 1;
    case 3: return "10001";
    case 4: return nullptr;
    case 5: return std::string("Win");
    case 6: return Json::array({MakeValue(input, depth - 1), MakeValue(input, depth - 1)});
    default: return {{"id", "10001"}, {"s", MakeValue(input, depth - 1)}, {"Points", MakeValue(input, depth - 1)}};
  }
}

const engine::FuzzTarget target([](FuzzInput& input) {
  static const engine::TemporaryFolder folder;
  static MetaServer server({.content = "backend/testing/content", .data = folder.Path(), .countdown = 0});
  static double now = 0;
  server.send = [](int, const engine::Packet&) {};
  server.drop = [](int) {};
  for (const int peer : {1, 2}) {
    server.Opened(peer), server.Received(peer, {Channel::Ordered, "40"});
    const std::string name(1, static_cast<char>('a' + input.Below(3)));
    server.Received(peer, {Channel::Ordered, R"(42["auth_platform",{"tp":"x","lg":")" + name + "\"}]"});
  }
  while (!input.IsEmpty()) {
    const int peer = 1 + input.Below(2);
    if (input.Below(50) == 0) {
      now += 1;
      server.Step(now, 1.7e9 + now);
    }
    if (input.Below(10) == 0) {
      server.Received(peer, {Channel::Ordered, input.Text(30)});
      server.Get(input.Text(10));
      continue;
    }
    Json arguments;
    for (const char* key : {"i", "s", "t", "al", "bsp", "mr", "w0", "w1", "d"}) {
      if (input.Below(2) == 1) arguments[key] = MakeValue(input, 2);
    }
    const std::string name = Commands[input.Below(static_cast<int>(std::size(Commands)))];
    server.Received(peer, {Channel::Ordered, "42" + Json::array({name, arguments}).dump()});
  }
  for (const int peer : {1, 2}) server.Closed(peer);
});

}  // namespace

}  // namespace backend
