#pragma once

#include "game/foundation/Game.h"

namespace game {

// Words between client and meta server. The event's name is the name here, in both directions; numbers never change.
enum class ClientServerCommands : int {
  none = 0,
  auth = 1,
  auth_platform = 2,         // to the server
  player = 3,                // a push
  player_init = 4,           // a push
  player_pause = 5,          // to the server
  auth_ok = 6,               // a push
  choose_char = 7,           // a push
  status_ok = 8,             // a push
  player_set_name = 9,       // to the server
  player_set_ability = 10,   // to the server
  player_set_skin = 11,      // to the server
  player_set_avatar = 12,    // to the server
  player_set_weapon = 13,    // to the server
  player_set_wpngrade = 14,  // to the server
  player_set_wpnbuy = 15,    // to the server
  player_swap_weapon = 16,   // to the server
  player_set_wpnskin = 17,   // to the server
  player_event = 18,         // to the server
  player_get = 19,           // to the server
  ability = 20,              // a push
  cheat = 21,
  cheat_bot = 22,
  battle_result = 23,  // to the server
  match_reward = 24,   // a push
  premium_reward = 25,
  match_wait = 26,     // a push
  match_create = 27,   // a push
  match_invite = 28,   // a push
  match_newuser = 29,  // a push
  match_newbot = 30,   // a push
  match_delbot = 31,   // a push
  cheat_set_weapon_exp = 32,
  cheat_reset_player_data = 33,
  err_upg_wpn_none = 34,
  err_upg_wpn_have = 35,
  err_upg_wpn_exp = 36,
  prem_store = 37,    // a push
  shop_buy = 38,      // to the server
  shop_success = 39,  // a push
  err_store_notfind_product = 40,
  err_store_notfind = 41,
  err_nomoney = 42,
  open = 43,                    // the socket's own
  close = 44,                   // the socket's own, or a push
  connect = 45,                 // the socket's own
  disconnect = 46,              // the socket's own
  error = 47,                   // a push
  maintenance = 48,             // a push
  cfg = 49,                     // a push
  admin_reload = 50,            // to the server
  battle_trystart = 51,         // to the server
  battle_trystart_custom = 52,  // to the server
  battle_leaveMatch = 53,       // both ways
  battle_ready = 54,            // to the server
  battle_join = 55,             // to the server
  photon_status = 56,           // to the server
  battle_master_chng = 57,      // to the server
  daily_collect = 58,           // to the server
  daily_quest = 59,             // a push
  battle_pass = 60,             // a push
  room_enter_error = 61,        // to the server
  weapon_new = 62,              // a push
  upgrade_new = 63,             // a push
  chat = 64,                    // to the server
  chat_channel = 65,
  photon_error = 66,      // to the server
  lobby = 67,             // a push
  lobby_join = 68,        // to the server
  battle_room_hide = 69,  // to the server
  battle_room_info = 70,  // to the server
  tutor_step = 71,        // to the server
  cheat_success = 72,     // a push
};

}  // namespace game
