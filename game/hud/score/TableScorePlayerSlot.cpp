#include "game/hud/score/TableScorePlayerSlot.h"

#include "engine/ui/Text.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/IconContainers.h"
#include "game/player/IGamePlayerController.h"

namespace game {

void TableScorePingView::UpdateView(float ping) {
  const float badness = std::clamp((ping - m_goodPingValue) / (m_badPingValue - m_goodPingValue), 0.0f, 1.0f);
  const auto count = static_cast<float>(m_sections.size());
  const int lit = RoundHalfEven(count - badness * (count - 1));  // one stays
  for (int i = 0; const Ref<engine::Image>& section : m_sections) {
    section->color = i++ < lit ? m_activeSectionColor : m_inactiveSectionColor;
  }
}

void PlayerTableScoreController::Show(const StatPlayer& player) {
  SetVisible(true);
  m_nickName->text = player.PlayerName();
  m_score->text = std::to_string(player.points);
  m_kills->text = std::to_string(player.kills);
  m_assists->text = std::to_string(player.assists);
  m_deaths->text = std::to_string(player.deaths);
  m_pingView->UpdateView(player.ping);
  const Ref<IGamePlayerController> controller = player.PlayerModel ? player.PlayerModel->Controller : nullptr;
  m_avatarImage->overrideSprite = controller ? m_avatarContainer->At(controller->CurrentAvatarIndex()) : nullptr;
  m_avatarImage->Enable(bool(m_avatarImage->overrideSprite));
}

void TableScorePlayerSlot::Show(int number, const StatPlayer& player) {
  m_numberTex->text = std::to_string(number);
  m_scoreController->Show(player);
}

void TableScorePlayerSlot::SetEmpty() {
  m_numberTex->text = m_emptySymbol;
  m_scoreController->SetVisible(false);
}

void TableScorePlayerSlot::SetInfoBar(Ref<SceneObject> bar) {
  bar->SetParent(m_scoreController->Object(), Keep::LocalPose);
}

static const Registered<TableScorePingView> pingView;
static const Registered<PlayerTableScoreController> row;
static const Registered<TableScorePlayerSlot> slot;

}  // namespace game
