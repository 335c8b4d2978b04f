#pragma once
#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"

namespace game {

class RendererManager;
class RenderersCollection;
struct OutlineLook;
struct OutlineStateData;

void ShowOutline(RendererManager& renderer, const OutlineLook& look);

// Shows on a character whose side it is on, and whether it can be hurt now.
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
  void Show(RendererManager& renderer, const OutlineLook& look, bool strokesOnArms) const;
  void Hide(RendererManager& renderer) const;

  Ref<OutlineStateData> m_StateData;
  Ref<RenderersCollection> m_Renderers;
  OutlineStates m_state = OutlineStates::None;
  bool m_isEnemy = false;
};

}  // namespace game
