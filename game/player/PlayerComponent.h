#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IPlayerController.h"

namespace game {

// One concern of a player, beside its controller. Starts when that asks, and hears of each of the player's lives.
//   Routine InitializationImpl() override { co_await until([this] { return bool(m_weapon); }); }
class PlayerComponent : public BaseGameObject {
 public:
  using Callback = Delegate<PlayerComponent&>;

  void TryInitialize(Callback done);  // done already: tells at once
  static Routine InitializeAll(Ref<SceneObject> player);
  Event<PlayerComponent&> Initialized;  // once for each initialisation; its listeners are dropped then
  bool ComponetnInitialized() const { return m_componetnInitialized; }
  bool Initialization() const { return m_initialization.IsRunning(); }

  Ref<IPlayerController> Controller() const { return m_controller; }
  bool PlayerInitialized() const { return m_controller->IsInitialized(); }

  virtual void OnInstantiated(const PlayerCreationData&) {}
  virtual Routine InitializationImpl() { co_await nextFrame(); }
  virtual void OnPlayerInitialized() {}  // when all its components are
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
