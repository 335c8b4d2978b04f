#include "game/battle/objectives/OvertimeController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/data/GameModes.h"
#include "game/foundation/ControllersManager.h"

namespace game {

void OvertimeController::OnEnable() { ControllersManager::Instance().AddController(this); }
void OvertimeController::OnDisable() { ControllersManager::Instance().RemoveController(this); }

void OvertimeController::StartOvertime() {
  if (!std::exchange(m_isOvertime, true)) OvertimeStarted.Raise();
}

float OvertimeController::Grace() const {
  const GameModeParameters& rules = GameMode::Of(GameModeType::TeamWagonCapture).parameters;
  const float left = std::clamp(1 - m_contactSeconds / rules.OvertimeTimer, 0.0f, 1.0f);
  return std::max(rules.MinOvertime, left * rules.MaxOvertime);
}

void OvertimeController::OnFrame() {
  const auto wagon = FindController<IWagonController>();
  if (!m_isOvertime || !wagon || !Room::Current().IsMaster()) return;
  if (wagon->Contact().blue > 0) {
    m_ratio = 1;
    m_contactSeconds += Clock::FrameTime();
  } else {
    m_ratio = std::max(m_ratio - Clock::FrameTime() / Grace(), 0.0f);
  }
}

void OvertimeController::WriteState(ByteWriter& to) {
  to.Put(m_isOvertime);
  to.Put(m_ratio);
  to.Put(m_contactSeconds);
}

void OvertimeController::ReadState(ByteReader& from) {
  const bool isOvertime = from.Get<bool>();
  const auto ratio = from.Get<float>(), contactSeconds = from.Get<float>();
  if (!from.Ok()) return;
  m_ratio = ratio;
  m_contactSeconds = contactSeconds;
  if (isOvertime) StartOvertime();
}

static const Registered<OvertimeController> registered;

}  // namespace game
