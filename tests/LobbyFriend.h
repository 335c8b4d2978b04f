#pragma once
#include "engine/testing/TestPeer.h"
#include "game/lobby/people/LobbyPlayerController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/room/PhotonTransformViewCustom.h"

namespace game {

// For tests: Eve, another player in the lobby.
class LobbyFriend {
 public:
  LobbyFriend() {
    ByteWriter clothes;
    PlayerAppearance{"HelmetM2", "HeadM2", "BodyM2", BodyType::HumanMale}.Write(clothes);
    m_peer.Enter(Enter::Join, Room::Current().Name(), "Eve");
    m_peer.Spawn({Id}, false, "LobbyPlayer");
    m_peer.Call(Id, To::OthersKept, "SendSkinConfigurationRPC", {clothes.Payload()});
    m_peer.Call(Id, To::OthersKept, "SetAvatar", {std::int16_t{2}});
  }
  void Wave() { m_peer.Call(Id, To::Others, "AnimateEmotion", {std::int16_t{1}}); }
  void StandBefore(const SceneObject& player, Vec3 place = {0, 0, 1.4f}) {
    for (const auto& other : Scenes::FindAll<LobbyPlayerController>()) {
      if (other->IsCurrentPlayer()) continue;
      other->Object().Find<PhotonTransformViewCustom>()->Enable(false);  // else Eve goes where her packets say
      other->Object().SetPosition(player.ToWorld(place));
    }
  }

 private:
  static constexpr int Id = 200001;
  TestPeer m_peer;
};

}  // namespace game
