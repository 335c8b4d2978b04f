#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IPlayerController.h"

namespace game {

// A component beside a player's controller that does one thing for the player. The controller initializes it when the
// player comes into the room, and tells it when the player leaves.
//   Routine InitializationImpl() override { co_await until([this] { return bool(m_weapon); }); }
class PlayerComponent : public BaseGameObject {
 public:
  using Callback = Delegate<PlayerComponent&>;

  void TryInitialize(Callback done);  // calls `done` at once if the component is initialized already
  static Routine InitializeAll(Ref<SceneObject> player);
  Event<PlayerComponent&> Initialized;  // after raising it the component forgets the listeners
  bool ComponetnInitialized() const { return m_componetnInitialized; }
  bool Initialization() const { return m_initialization.IsRunning(); }

  Ref<IPlayerController> Controller() const { return m_controller; }
  bool PlayerInitialized() const { return m_controller->IsInitialized(); }

  virtual void OnInstantiated(const PlayerCreationData&) {}
  virtual Routine InitializationImpl() { co_await nextFrame(); }
  virtual void OnPlayerInitialized() {}  // now all components of the player are initialized
  virtual void OnPlayerUnInitialized() {}

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&PlayerComponent::m_ignoreUnInitialization>); }

 private:
  Routine Initialize();
  void HandleUnInitialized();

  bool m_ignoreUnInitialization = false, m_componetnInitialized = false;
  RoutineHandle m_initialization;
  Ref<IPlayerController> m_controller;
};

}  // namespace game
