#pragma once
#include <memory>

#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"

namespace game {

class RendererManager;
class RenderersCollection;
struct OutlineLook;
struct OutlineStateData;

void ShowOutline(RendererManager& renderer, const OutlineLook& look);

// How a character's edge and stripes look for as long as it is in one state.
struct OutlineStateController {
  const OutlineStateData& Data;
  explicit OutlineStateController(const OutlineStateData& data) : Data(data) {}
  virtual ~OutlineStateController() = default;
  virtual void OnUpdate(RendererManager& renderer, bool isEnemy) const = 0;
};

// Shows by a character's edge and stripes whether it is an enemy, and whether it can be hurt now.
class PlayerOutlineController final : public PlayerComponent {
 public:
  void SetState(OutlineStates state);
  void SetIsEnemy(bool isEnemy);
  void TryUpdateCurrentState();

  void OnCreate() override;
  void OnFrame() override;
  void OnPlayerInitialized() override;
  void OnPlayerUnInitialized() override;
  static void Fields(auto&& field) { field(Names<&PlayerOutlineController::m_StateData>, Optional); }

 private:
  std::unique_ptr<OutlineStateController> CreateState(OutlineStates state) const;

  Ref<OutlineStateData> m_StateData;
  Ref<RenderersCollection> m_Renderers;
  std::unique_ptr<OutlineStateController> m_currentState;  // null before the first SetState
  bool m_isEnemy = false;
};

}  // namespace game
