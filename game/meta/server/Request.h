#pragma once
#include <string_view>

#include "game/meta/server/ClientServerCommands.h"

namespace game {

struct BattleResultMetaServer;
struct BattleRoomInfo;
struct ClientReceipt;
struct CS_ProgressBuyModel;
struct PhotonError;
enum class SocialPlatform : int;

// Everything that is said to the meta server. No function waits for the answer, which comes as a push.
class Request {
 public:
  void Command(ClientServerCommands, std::string_view json = {});    // no json: {"i": player's level}
  void Player_Update(ClientServerCommands, std::string_view value);  // {"s": value}
  void Player_Update(ClientServerCommands, int value);               // {"i": value}

  void Login();
  void LoginPlatform(SocialPlatform, std::string_view userId);
  void JoinLobby();
  void Battle_TryStartCustom(std::string_view sceneName, std::string_view matchType, bool enableBot);
  void Battle_Result(const BattleResultMetaServer&);
  void SendBattleRoomInfo(const BattleRoomInfo&);
  void HideBattleRoom(std::string_view roomId);
  void PhotonError(const game::PhotonError&);
  void Player_WeaponUpgrade(const CS_ProgressBuyModel&);
  void Player_ProgressWeaponBuy(const CS_ProgressBuyModel&);
  void BuyItem(const ClientReceipt&);
};

struct ClientServerController {
  static game::Request& Request();
};

}  // namespace game
