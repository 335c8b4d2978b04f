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

  virtual bool IsCurrentPlayer() const = 0;  // this client's own
  virtual bool IsPlayer() const = 0;         // a person
  virtual bool IsBotControl() const = 0;
  virtual bool IsControlable() const = 0;  // decided here: one's own, and the master's bots
  virtual void PerformDestroy() = 0;       // for everybody in the room

  Event<const PlayerCreationData&> Instantiated;
  Event<> Initialized, UnInitialized;                             // in each of its lives
  bool IsInitialized() const { return m_initialized.IsReady(); }  // false still while Initialized is raised
  void OnPlayerControllerInitialized(Delegate<> then) { m_initialized.Ask(std::move(then)); }  // at once, or when it is

 protected:
  void TrySetInited() {  // once PlayerComponent::InitializeAll has ended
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
