#include "game/battle/ending/EndBattlePlayerInfoView.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/battle/ending/EndBattleScreenPlayer.h"
#include "game/gui/widgets/effects/Animations.h"

namespace game {

void EndBattlePlayerInfoView::Init(const EndBattleScreenPlayer& player) {
  const BattleFinishedPlayer& data = player.Data();
  Object().SetSiblingIndex(0);
  Object().name = data.Name;
  m_nameText->text = data.Name;
  m_scoreText->SetNumber(data.Scores.at(ScoreType::Points));
  m_crownImage->Enable(data.Place == 1);
  SetCameraAndTarget(player.Object(), Camera::Main());
}

static const Registered<EndBattlePlayerInfoView> registered;

}  // namespace game
