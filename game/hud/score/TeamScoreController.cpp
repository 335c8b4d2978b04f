#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/battle/Objectives.h"
#include "game/gui/widgets/effects/Animations.h"
#include "game/hud/score/AbstractTimerView.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

// The scores of both teams, and which one leads.
class TeamScoreController final : public AbstractTimerView {
 public:
  static void Fields(auto&& field) {
    using T = TeamScoreController;
    field(Names<&T::m_enemyScoreLabel, &T::m_friendScoreLabel, &T::m_enemyScoreFill, &T::m_enemyScoreIndicator,
                &T::m_friendScoreFill, &T::m_friendScoreIndicator, &T::m_enemyWin, &T::m_friendWin>);
  }

 private:
  bool IsPlayed() const override { return HasTeams() && !FindController<IWagonController>(); }
  void OnPlayerInfoChanged() override {
    const int friends = Battle().FriendScore(), enemies = Battle().EnemyScore();
    Show(friends, *m_friendScoreLabel, *m_friendScoreFill, *m_friendScoreIndicator);
    Show(enemies, *m_enemyScoreLabel, *m_enemyScoreFill, *m_enemyScoreIndicator);
    m_friendWin->SetAlpha(friends > enemies ? 1 : 0);
    m_enemyWin->SetAlpha(enemies > friends ? 1 : 0);
  }
  void Show(int score, Text& label, Image& fill, BezierMoverUI& indicator) const {
    const int most = Mode().MaxPoints();
    const float share = most > 0 ? static_cast<float>(score) / static_cast<float>(most) : 0;
    label.text = std::to_string(score);
    fill.SetFillAmount(share);
    if (!indicator.Objects().empty()) indicator.Objects().front().SetRatio(share);
  }

  Ref<Text> m_enemyScoreLabel, m_friendScoreLabel;
  Ref<Image> m_enemyScoreFill, m_friendScoreFill;
  Ref<BezierMoverUI> m_enemyScoreIndicator, m_friendScoreIndicator;
  Ref<CanvasGroup> m_enemyWin, m_friendWin;
};
const Registered<TeamScoreController> registered;

}  // namespace
}  // namespace game
