#pragma once
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Collider.h"
#include "game/foundation/BaseGameObject.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IPlayerController.h"
#include "game/player/PlayerComponent.h"

namespace game {

class FloatingNickname;
class InteractableObject;
class LobbyPlayerMover;
class RuntimePlayerSkinController;

// A character in the lobby: this client's own, or the copy of somebody else's.
class LobbyPlayerController final : public BaseGameObject,
                                    public IPlayerController,
                                    public NetCalls,
                                    public NetCreated,
                                    public TriggerStay,
                                    public TriggerExit {
 public:
  std::string NickName() const;  // "": its player has left
  Ref<RoomPlayer> Owner() const;
  Ref<LobbyPlayerMover> Mover() const;
  Ref<RuntimePlayerSkinController> SkinController() const;
  Ref<Animator> MainAnimator() const;
  Ref<FloatingNickname> Nickname() const { return m_nickname; }  // null for one's own character

  void ChangeAvatar(int index);   // the whole room sees it
  void SetVisible(bool visible);  // fades the character in or out
  void SetRenderersOpaque(bool opaque);

  Event<const StateInfo&> StateEntered;  // of the animator, once the character is initialized
  Event<Collider&> TriggerEntered;       // raised in each physics step inside a trigger
  Event<Collider&> TriggerExited;

  SceneObject& Object() const override { return Component::Object(); }
  Ref<NetObject> View() const override;
  Ref<PlayerModel> CurrentPlayerModel() const override { return m_model ? &*m_model : nullptr; }
  Ref<SceneObject> HeadPoint() const override;
  Ref<game::IKAimController> IKAimController() const override { return m_ikAimController; }
  Ref<PlayerAnimationEventsController> AnimationEventsController() const override { return m_animationEvents; }
  // False for the character of a player who has left, even if this client controls it as the master.
  bool IsCurrentPlayer() const override;
  bool IsPlayer() const override { return true; }
  bool IsBotControl() const override { return false; }
  bool IsControlable() const override { return IsCurrentPlayer(); }
  void PerformDestroy() override { View()->DestroyForAll(); }

  void OnStart() override;
  void OnDestroy() override;
  void OnNetCreated(const NetValues& data) override;
  void ListCalls(Calls& calls) override;
  void OnTriggerStay(Collider& other) override { TriggerEntered.Raise(other); }
  void OnTriggerExit(Collider& other) override { TriggerExited.Raise(other); }

  static void Fields(auto&& field) {
    using T = LobbyPlayerController;
    field(Names<&T::m_interactableObject, &T::m_ikAimController>);
    field("animationEventsController", &T::m_animationEvents);
    field(Names<&T::m_shadowData>);
  }

 private:
  Routine SetUp();
  Routine PrepareRemote();
  void PrepareLocal();
  void BuildModel();
  void Announce();

  void SetAvatar(std::int16_t index);
  Routine ShowAvatar(int index);
  Routine Fade(float to);

  Ref<InteractableObject> m_interactableObject;
  Ref<game::IKAimController> m_ikAimController;
  Ref<PlayerAnimationEventsController> m_animationEvents;
  std::vector<ShadowPrimitiveData> m_shadowData;

  std::unique_ptr<PlayerModel> m_model;
  Ref<FloatingNickname> m_nickname;
  bool m_isVisible = true;
  float m_alpha = 1;
  RoutineHandle m_fade;
};

}  // namespace game
