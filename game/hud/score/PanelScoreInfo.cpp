#include <algorithm>

#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/battle/score/IPointsController.h"
#include "game/hud/score/AbstractTimerView.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

class PlayerScoreBlockController final : public Component {
 public:
  void SetData(const StatPlayer* player, int maxScore) {  // null: the place is empty
    m_labelPos->text = player ? std::to_string(player->position) : "";
    m_labelName->text = player ? player->PlayerName() : "";
    m_labelScore->text = player ? std::to_string(player->points) : "";
    m_fillScoreSprite->SetFillAmount(player && maxScore > 0 ? float(player->points) / float(maxScore) : 0);
    m_spriteMainSprite->color = player && player->IsMe() ? m_meColor : m_defaultColor;
  }

  static void Fields(auto&& field) {
    using T = PlayerScoreBlockController;
    field(Names<&T::m_spriteMainSprite, &T::m_fillScoreSprite, &T::m_labelPos, &T::m_labelName, &T::m_labelScore,
                &T::m_defaultColor, &T::m_meColor>);
  }

 private:
  Ref<Image> m_spriteMainSprite, m_fillScoreSprite;
  Ref<Text> m_labelPos, m_labelName, m_labelScore;
  Color m_defaultColor, m_meColor;
};
const Registered<PlayerScoreBlockController> registeredBlock;

// In a battle without teams: the scores of the leader and of the local player, or of the first two if that is the same
// player.
class PanelScoreInfo final : public AbstractTimerView {
 public:
  static void Fields(auto&& field) {
    field("PlayerScoreBlockControllerLeader", &PanelScoreInfo::m_leader);
    field("PlayerScoreBlockControllerPlayer", &PanelScoreInfo::m_player);
  }

 private:
  bool IsPlayed() const override { return !HasTeams(); }
  void OnPlayerInfoChanged() override {
    const auto players = Battle().PlayersStats();
    const auto me = std::ranges::find_if(players, [](const Ref<StatPlayer>& player) { return player->IsMe(); });
    const auto second = me == players.begin() && me != players.end() ? me + 1 : me;
    m_leader->SetData(players.empty() ? nullptr : players.front().Get(), Mode().MaxPoints());
    m_player->SetData(second == players.end() ? nullptr : second->Get(), Mode().MaxPoints());
  }

  Ref<PlayerScoreBlockController> m_leader, m_player;
};
const Registered<PanelScoreInfo> registered;

}  // namespace
}  // namespace game
