#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IPlayerController.h"
namespace game {
// One concern of a player. Starts when its controller asks, and hears of each of the player's lives.
class PlayerComponent : public BaseGameObject {
 public:
  using Callback = Delegate<PlayerComponent&>;
  Event<PlayerComponent&> Initialized;  // once for each initialisation; then everybody is dropped
  void TryInitialize(Callback done);
  bool ComponetnInitialized() const { return m_componetnInitialized; }
  bool Initialization() const { return m_initialization.IsRunning(); }
  Ref<IPlayerController> Controller() const { return m_controller; }
  bool PlayerInitialized() const { return m_controller->IsInitialized(); }

  virtual void OnInstantiated(const PlayerCreationData&) {}
  virtual Routine InitializationImpl() = 0;
  virtual void OnPlayerInitialized() = 0;
  virtual void OnPlayerUnInitialized() = 0;
  void OnCreate() override;
  static void Fields(auto&& field) { field("ignoreUnInitialization", &PlayerComponent::m_ignoreUnInitialization); }

 private:
  Routine Initialize();
  void HandleUnInitialized();
  bool m_ignoreUnInitialization = false, m_componetnInitialized = false;
  RoutineHandle m_initialization;
  Ref<IPlayerController> m_controller;
};
}  // namespace game
