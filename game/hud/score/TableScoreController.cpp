#include "game/hud/score/TableScoreController.h"

#include <algorithm>

#include "game/battle/IBattleSceneController.h"
#include "game/battle/score/IPointsController.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/score/TableScorePlayerSlot.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

Ref<IBattleSceneController> Hub() { return FindController<IBattleSceneController>(); }

}  // namespace

void TableScoreController::OnCreate() {
  GuiController::OnCreate();
  if (Hub()) Hub()->PlayerInfoChanged += {this, &TableScoreController::OnUpdate};
  const auto player = FindController<IGamePlayerController>();
  if (player) player->LocalPlayerRespawned += {this, [this](IGamePlayerController&) { Close(); }};
}

void TableScoreController::OnStart() {
  m_dmTable->SetAlpha(HasTeams() ? 0 : 1);
  m_tdmTable->SetAlpha(HasTeams() ? 1 : 0);
  SetKiller(m_killerPlayer);
}

void TableScoreController::SetKiller(Ref<IGamePlayerController> player) {
  m_killerPlayer = player;
  m_killerInfoBar->SetActive(bool(player));
  OnUpdate();
}

void TableScoreController::OnUpdate() {
  if (!Hub()) return;
  Players players = Hub()->PlayersStats();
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
    if (player.IsMe()) slots[i]->SetInfoBar(m_myInfoBar);
    if (m_killerPlayer && player.PlayerModel && player.PlayerModel->Controller == m_killerPlayer) {
      slots[i]->SetInfoBar(m_killerInfoBar);
    }
  }
}

static const Registered<TableScoreController> registered;

}  // namespace game
