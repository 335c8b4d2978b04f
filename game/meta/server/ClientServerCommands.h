#pragma once

namespace game {

// What the client says to the meta server, named as it is sent.
enum class ClientServerCommands {
  auth_platform,
  player_pause,
  player_set_name,
  player_set_ability,
  player_set_skin,
  player_set_avatar,
  player_set_weapon,
  player_set_wpngrade,
  player_set_wpnbuy,
  player_swap_weapon,
  player_set_wpnskin,
  player_event,
  player_get,
  battle_result,
  shop_buy,
  admin_reload,
  battle_trystart,
  battle_trystart_custom,
  battle_leaveMatch,
  battle_ready,
  battle_join,
  photon_status,
  battle_master_chng,
  daily_collect,
  room_enter_error,
  photon_error,
  lobby_join,
  battle_room_hide,
  battle_room_info,
  tutor_step,
  chat,
};

}  // namespace game
