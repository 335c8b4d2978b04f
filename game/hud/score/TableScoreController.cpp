#include "game/hud/score/TableScoreController.h"

#include <algorithm>

#include "engine/ui/Text.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/IconContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

Ref<IBattleSceneController> Hub() { return FindController<IBattleSceneController>(); }

// Bars that tell how good a player's connection is: the better, the more of them are lit.
class TableScorePingView final : public Component {
 public:
  void UpdateView(float ping) {  // ms
    const float badness = std::clamp((ping - m_goodPingValue) / (m_badPingValue - m_goodPingValue), 0.0f, 1.0f);
    const auto count = static_cast<float>(m_sections.size());
    const int lit = RoundHalfEven(count - badness * (count - 1));  // at least one is lit
    for (int i = 0; const Ref<Image>& section : m_sections) {
      section->color = i++ < lit ? m_activeSectionColor : m_inactiveSectionColor;
    }
  }
  static void Fields(auto&& field) {
    using T = TableScorePingView;
    field(Names<&T::m_sections, &T::m_badPingValue, &T::m_goodPingValue, &T::m_activeSectionColor,
                &T::m_inactiveSectionColor>);
  }

 private:
  std::vector<Ref<Image>> m_sections;
  float m_badPingValue = 200, m_goodPingValue = 50;
  Color m_activeSectionColor, m_inactiveSectionColor;
};
const Registered<TableScorePingView> registeredPing;

class PlayerTableScoreController final : public UICanvasGroupBase {
 public:
  void Show(const StatPlayer& player) {
    SetVisible(true);
    m_nickName->text = player.PlayerName();
    m_score->text = std::to_string(player.points);
    m_kills->text = std::to_string(player.kills);
    m_assists->text = std::to_string(player.assists);
    m_deaths->text = std::to_string(player.deaths);
    m_player = player;
    const Ref<IGamePlayerController> controller = player.PlayerModel ? player.PlayerModel->Controller : nullptr;
    m_avatarImage->overrideSprite = controller ? m_avatarContainer->At(controller->CurrentAvatarIndex()) : nullptr;
    m_avatarImage->Enable(bool(m_avatarImage->overrideSprite));
  }

  void OnFrame() override {
    if (m_player) m_pingView->UpdateView(m_player->ping);
  }

  static void Fields(auto&& field) {
    using T = PlayerTableScoreController;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_avatarImage, &T::m_avatarContainer, &T::m_nickName, &T::m_score, &T::m_kills, &T::m_assists,
                &T::m_deaths, &T::m_pingView>);
  }

 private:
  Ref<Image> m_avatarImage;
  Ref<AvatarContainer> m_avatarContainer;
  Ref<Text> m_nickName, m_score, m_kills, m_assists, m_deaths;
  Ref<TableScorePingView> m_pingView;
  Ref<const StatPlayer> m_player;  // kept, since the ping changes more often than the scores
};
const Registered<PlayerTableScoreController> registeredRow;

}  // namespace

// A place in the score table, with a player or without one.
class TableScorePlayerSlot final : public Component {
 public:
  void Show(int number, const StatPlayer& player) {
    m_numberTex->text = std::to_string(number);
    m_scoreController->Show(player);
  }
  void SetEmpty() {
    m_numberTex->text = m_emptySymbol;
    m_scoreController->SetVisible(false);
  }
  void SetInfoBar(SceneObject& bar) { bar.SetParent(m_scoreController->Object(), Keep::LocalPose); }

  void OnEnable() override { SetEmpty(); }
  static void Fields(auto&& field) {
    using T = TableScorePlayerSlot;
    field(Names<&T::m_emptySymbol, &T::m_numberTex, &T::m_scoreController>);
  }

 private:
  std::string m_emptySymbol = "-";
  Ref<Text> m_numberTex;
  Ref<PlayerTableScoreController> m_scoreController;
};
static const Registered<TableScorePlayerSlot> registeredSlot;

void TableScoreController::OnCreate() {
  GuiController::OnCreate();
  if (Hub()) Hub()->PlayerInfoChanged += {this, &TableScoreController::OnUpdate};
  const auto player = FindController<IGamePlayerController>();
  if (player) player->LocalPlayerRespawned += {this, &TableScoreController::Close};
}

void TableScoreController::OnStart() {
  m_dmTable->SetAlpha(HasTeams() ? 0 : 1);
  m_tdmTable->SetAlpha(HasTeams() ? 1 : 0);
  SetKiller(m_killerPlayer);
}

void TableScoreController::SetKiller(Ref<IGamePlayerController> player) {
  m_killerPlayer = player;
  OnUpdate();
}

bool TableScoreController::IsKiller(const StatPlayer& row) const {
  return m_killerPlayer && row.PlayerModel && row.PlayerModel->Controller == m_killerPlayer;
}

void TableScoreController::OnUpdate() {
  Players players = Hub() ? Hub()->PlayersStats() : Players();
  m_killerInfoBar->SetActive(std::ranges::any_of(players, [this](const auto& row) { return IsKiller(*row); }));
  if (!HasTeams()) return Fill(m_slots, players);
  const auto me = std::ranges::find_if(players, [](const Ref<StatPlayer>& player) { return player->IsMe(); });
  if (me == players.end()) return;
  const Team mine = (*me)->Team();
  const auto enemies =
      std::ranges::stable_partition(players, [mine](const Ref<StatPlayer>& player) { return player->Team() == mine; });
  const std::span slots(m_slots);
  Fill(slots.first(slots.size() / 2), {players.begin(), enemies.begin()});
  Fill(slots.last(slots.size() / 2), {enemies.begin(), enemies.end()});
}

void TableScoreController::Fill(std::span<const Ref<TableScorePlayerSlot>> slots, const Players& players) {
  for (std::size_t i = 0; i < slots.size(); ++i) {
    if (i >= players.size()) {
      slots[i]->SetEmpty();
      continue;
    }
    const StatPlayer& player = *players[i];
    slots[i]->Show(static_cast<int>(i) + 1, player);
    if (player.IsMe()) slots[i]->SetInfoBar(*m_myInfoBar);
    if (IsKiller(player)) slots[i]->SetInfoBar(*m_killerInfoBar);
  }
}

static const Registered<TableScoreController> registered;

}  // namespace game
