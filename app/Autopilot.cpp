#include "app/Autopilot.h"

#include <algorithm>

#include "app/Points.h"
#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Widgets.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"
#include "game/session/match/LocalMatch.h"

namespace {

using game::GameModeType;

// Buttons to press, in this order: those that lie in front of others come first.
constexpr std::string_view ButtonsThatLeadOn[] = {"continue", "take",        "_rewardButton",
                                                  "intro",    "applyButton", "_backButton"};

bool Press(std::string_view name) {
  for (const engine::Ref<engine::Button>& button : engine::Scenes::FindAll<engine::Button>()) {
    if (button->Object().name != name || !button->IsInteractable()) continue;
    engine::Tap(button->Object());
    return true;
  }
  return false;
}

}  // namespace

Autopilot::Autopilot(std::string mode, std::string until, const Journal& journal)
    : m_mode(std::move(mode)), m_until(std::move(until)), m_isThere(FindPoint(m_until)), m_journal(journal) {
  engine::Engine::Current().At(engine::Phase::Send) += {this, &Autopilot::OnFrame};
}

void Autopilot::OnFrame() {
  constexpr double Pause = 0.5;
  if (engine::Clock::Now() < m_next || !m_journal.IsDone()) return;
  m_next = engine::Clock::Now() + Pause;
  if (m_isThere && m_isThere()) return;
  if (IsInLobby()) return GoOnFromLobby();
  if (m_until.empty()) return;  // a person plays on
  m_hasStarted = false;         // so that the next lobby leads into another battle
  if (PlaceOf(m_until) == Place::Battle && IsInBattle()) return GoOnInBattle();
  std::ranges::find_if(ButtonsThatLeadOn, Press);
}

void Autopilot::GoOnFromLobby() {
  if (!m_mode.empty() || PlaceOf(m_until) != Place::Menus) {
    if (!m_hasStarted) StartMatch();
  } else if (!m_until.empty()) {
    if (game::Matches().Matching()) game::Matches().TryLeaveCurrentMatch();  // a random press has asked for a match
    m_explorer.PressSomething();
  }
}

void Autopilot::GoOnInBattle() {
  if (m_until != "PanelDeathScreen") return m_explorer.PressSomething();
  engine::Input::Current().Press(engine::KeyCode{'w'}, true);  // leaves the spawn: no killer comes there
}

void Autopilot::StartMatch() {
  m_hasStarted = true;
  const auto mode = m_mode.empty() ? ModeOf(m_until) : engine::EnumValue<GameModeType>(m_mode);
  if (!mode) return game::Matches().TryStart();
  if (!game::IsLocal(*mode)) {
    return game::Matches().TryStartCustom(game::FindScene(*mode), engine::EnumName(*mode), /*enableBot=*/true);
  }
  const std::string scene = engine::Resources::Load<game::MapInfoContainer>("Data/MapInfoContainer")->defaultMapName;
  game::FindController<game::IConnectionController>()->StartJoinMatch(game::LocalMatch(*mode, scene));
}
