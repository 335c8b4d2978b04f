#include "app/Autopilot.h"

#include <algorithm>

#include "app/Points.h"
#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/MapInfoContainer.h"
#include "game/foundation/TheGame.h"
#include "game/session/match/IMatchController.h"

namespace {

using game::GameModeType;

// In the order in which they are looked for: what is in front comes first.
constexpr std::string_view ButtonsThatLeadOn[] = {"_rewardButton", "intro"};

std::string FindScene(GameModeType mode) {
  for (const auto& map : engine::Resources::Load<game::MapInfoContainer>("Data/MapInfoContainer")->maps) {
    if (std::ranges::count(map.avaliableModes, mode) > 0) return map.projectScene;
  }
  return "";
}

bool Press(std::string_view name) {
  for (const engine::Ref<engine::Button>& button : engine::Scenes::FindAll<engine::Button>()) {
    if (button->Object().name != name || !button->IsInteractable()) continue;
    const auto corners = engine::RectOf(button->Object())->WorldCorners();
    engine::Input::Current().Tap(engine::Vec2(corners[0] + corners[2]) / 2.0f);
    return true;
  }
  return false;
}

}  // namespace

Autopilot::Autopilot(std::string mode, bool isAlone) : m_mode(std::move(mode)), m_isAlone(isAlone) {
  engine::Engine::Current().At(engine::Phase::Send) += {this, &Autopilot::OnFrame};
}

void Autopilot::OnFrame() {
  constexpr double Pause = 1;
  if (engine::Clock::Now() < m_next) return;
  m_next = engine::Clock::Now() + Pause;
  if (IsInLobby() && !m_hasStarted) StartMatch();
  if (m_isAlone) std::ranges::find_if(ButtonsThatLeadOn, Press);
}

void Autopilot::StartMatch() {
  game::BattleMatchMaker& matches = game::TheGame::ioc().getClass<game::IMatchController>()->Battle();
  m_hasStarted = true;
  if (m_mode.empty()) return matches.TryStart();
  matches.TryStartCustom(FindScene(*engine::EnumValue<GameModeType>(m_mode)), m_mode, /*enableBot=*/true);
}
