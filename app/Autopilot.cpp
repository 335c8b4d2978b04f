#include "app/Autopilot.h"

#include <algorithm>
#include <stdexcept>

#include "app/Points.h"
#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "game/data/MapInfoContainer.h"
#include "game/foundation/TheGame.h"
#include "game/session/match/IMatchController.h"

namespace {

using game::GameModeType;

// A map of the mode; the developers' modes are played on it, too.
std::string FindScene(GameModeType mode) {
  for (const auto& map : engine::Resources::Load<game::MapInfoContainer>("Data/MapInfoContainer")->maps) {
    if (std::ranges::count(map.avaliableModes, mode) > 0) return map.projectScene;
  }
  return "";
}

}  // namespace

Autopilot::Autopilot(std::string mode) : m_mode(std::move(mode)) {
  engine::Engine::Current().At(engine::Phase::Send) += {this, &Autopilot::OnFrame};
}

void Autopilot::OnFrame() {
  constexpr double Pause = 1;
  if (engine::Clock::Now() < m_next) return;
  m_next = engine::Clock::Now() + Pause;
  if (IsInLobby()) StartMatch();
}

void Autopilot::StartMatch() const {
  game::BattleMatchMaker& matches = game::TheGame::ioc().getClass<game::IMatchController>()->Battle();
  if (matches.Matching()) return;
  const auto mode = engine::EnumValue<GameModeType>(m_mode);
  if (m_mode.empty()) return matches.TryStart();
  matches.TryStartCustom(FindScene(*mode), m_mode, /*enableBot=*/true);
}
