#pragma once
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/tools/WhenReady.h"
#include "game/player/records/PlayerData.h"

namespace engine {
class NetObject;
}

namespace game {

class IKAimController;
class PlayerAnimationEventsController;
struct PlayerModel;

// The root of a character, in the lobby and in a battle.
struct IPlayerController {
  virtual ~IPlayerController() = default;
  virtual SceneObject& Object() const = 0;
  virtual Ref<NetObject> View() const = 0;
  virtual Ref<PlayerModel> CurrentPlayerModel() const = 0;
  virtual Ref<SceneObject> HeadPoint() const = 0;
  virtual Ref<game::IKAimController> IKAimController() const = 0;
  virtual Ref<PlayerAnimationEventsController> AnimationEventsController() const = 0;

  virtual bool IsCurrentPlayer() const = 0;  // this client's own player
  virtual bool IsPlayer() const = 0;         // a person, not a bot
  virtual bool IsBotControl() const = 0;
  virtual bool IsControlable() const = 0;  // this client decides for it: for its own player, and as the master for bots
  virtual void PerformDestroy() = 0;       // removes it for everybody in the room

  Event<const PlayerCreationData&> Instantiated;
  Event<> Initialized, UnInitialized;                             // as the player comes and leaves; not at deaths
  bool IsInitialized() const { return m_initialized.IsReady(); }  // true only after Initialized was raised
  // Calls back at once, or as soon as the player is initialized.
  void OnPlayerControllerInitialized(Delegate<> then) { m_initialized.Ask(std::move(then)); }

 protected:
  void TrySetInited() {  // called once PlayerComponent::InitializeAll has ended
    Initialized.Raise();
    m_initialized.SetReady();
  }
  void SetUnInited() {
    if (!IsInitialized()) return;
    m_initialized.Reset();
    UnInitialized.Raise();
  }

 private:
  WhenReady m_initialized;
};

}  // namespace game
