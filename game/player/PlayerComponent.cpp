#include "game/player/PlayerComponent.h"

#include "game/foundation/log/CinderLog.h"

namespace game {

void PlayerComponent::OnCreate() {
  m_controller = Object().FindInParents<IPlayerController>();
  if (!m_controller) {
    return CinderLog::LogWarning(
        "Unable to find component that implements IPlayerController on {0}, initialization will be ignored",
        Object().name);
  }
  m_controller->Initialized += {this, &PlayerComponent::OnPlayerInitialized};
  m_controller->UnInitialized += {this, &PlayerComponent::HandleUnInitialized};
  m_controller->Instantiated += {this, &PlayerComponent::OnInstantiated};
}

void PlayerComponent::HandleUnInitialized() {
  if (m_ignoreUnInitialization) return;
  m_componetnInitialized = false;
  OnPlayerUnInitialized();
}

void PlayerComponent::TryInitialize(Callback done) {
  if (m_componetnInitialized) return done(*this);
  Initialized += std::move(done);
  if (!Initialization()) m_initialization = StartRoutine(Initialize());
}

Routine PlayerComponent::Initialize() {
  co_await InitializationImpl();
  m_componetnInitialized = true;
  Initialized.Raise(*this);
  Initialized.Clear();
}

Routine PlayerComponent::InitializeAll(Ref<SceneObject> player) {
  const std::vector<Ref<PlayerComponent>> components = player->FindAll<PlayerComponent>();
  for (const Ref<PlayerComponent>& component : components) component->TryInitialize({});
  for (const Ref<PlayerComponent>& component : components) {
    co_await until([component] { return !component || component->ComponetnInitialized(); });
  }
  CinderLog::Log("Player {0} components initialized", player->name);
}

}  // namespace game
