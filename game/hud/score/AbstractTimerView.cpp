#include "game/hud/score/AbstractTimerView.h"

#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"

namespace game {

void AbstractTimerView::Init(IGamePlayerController&) {
  m_mode = FindController<IBattleModeController>();
  m_battle = FindController<IBattleSceneController>();
  const bool isPlayed = m_mode && m_battle && !IsForDevelopers(m_mode->CurrentMode()) && IsPlayed();
  Object().SetActive(isPlayed);
  if (!isPlayed) return;
  Object().Find<CanvasGroup>()->SetAlpha(1);
  OnActive();
  m_battle->PlayerInfoChanged += {this, &AbstractTimerView::OnPlayerInfoChanged};
  OnPlayerInfoChanged();
}

}  // namespace game
