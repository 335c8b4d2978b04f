#pragma once
#include <string>
#include "engine/animation/Animator.h"
#include "engine/net/NetObject.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IPlayerController.h"

namespace engine {
class Collider;
}

namespace game {

class FloatingNickname;
class InteractableObject;
class LobbyPlayerMover;
class RuntimePlayerSkinController;

// A character in the lobby.
class LobbyPlayerController : public BaseGameObject, public IPlayerController {
 public:
  std::string NickName() const;
  Ref<RoomPlayer> Owner() const;
  Ref<LobbyPlayerMover> Mover() const;
  Ref<RuntimePlayerSkinController> SkinController() const;
  Ref<Animator> MainAnimator() const;
  Ref<FloatingNickname> Nickname() const;  // others have one

  void ChangeAvatar(int index);  // the whole room sees it
  void SetVisible(bool);         // fades
  void SetRenderersOpaque(bool);

  Event<const StateInfo&> StateEntered;  // of its animator
  Event<Collider&> TriggerEntered;       // every step while inside
  Event<Collider&> TriggerExited;

  SceneObject& Object() const override { return Component::Object(); }
  Ref<NetObject> View() const override;
  Ref<PlayerModel> CurrentPlayerModel() const override;
  Ref<SceneObject> HeadPoint() const override;
  Ref<game::IKAimController> IKAimController() const override;
  Ref<PlayerAnimationEventsController> AnimationEventsController() const override;
  bool IsCurrentPlayer() const override;
  bool IsPlayer() const override { return true; }
  bool IsBotControl() const override { return false; }
  bool IsControlable() const override { return IsCurrentPlayer(); }
  bool IsInitialized() const override;
  void OnPlayerControllerInitialized(Delegate<>) override;
  void PerformDestroy() override;
};

}  // namespace game
