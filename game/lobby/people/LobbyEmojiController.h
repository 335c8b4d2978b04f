#pragma once
#include "engine/net/NetObject.h"
#include "game/foundation/BaseGameObject.h"
#include "game/lobby/interaction/Interaction.h"

namespace engine {
struct StateInfo;
}

namespace game {

class LobbyPlayerController;

// Plays emotes on a lobby character. FindController finds the one of this client's character.
class LobbyEmojiController final : public BaseGameObject, public NetCalls {
 public:
  void Emote(EmotionType emotion);  // the whole room sees it

  void OnCreate() override;
  void OnStart() override;
  void ListCalls(Calls& calls) override;

 private:
  void AnimateEmotion(EmotionType emotion);
  void OnStateEntered(const StateInfo& state);

  Ref<LobbyPlayerController> m_player;
};

}  // namespace game
