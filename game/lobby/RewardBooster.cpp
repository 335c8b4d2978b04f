#include "game/lobby/RewardBooster.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"
#include "game/lobby/LobbyFooter.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Request.h"

namespace game {

void RewardBooster::OnCreate() {
  Profile().OnPremiumTimeChanged += {this, &RewardBooster::OnPremiumTimeChanged};
  Profile().OnStepUpgradeTimeChanged += {this, &RewardBooster::OnStepUpgradeTimeChanged};
  Profile().OnDynamicInfoChanged += {this, &RewardBooster::OnDynamicInfoChanged};
  OnPremiumTimeChanged(0);
  OnStepUpgradeTimeChanged(0);
  OnDynamicInfoChanged(Profile().PlayerDynamicInfo());
  m_tempValue = m_goalValue;
  const Ref<ButtonHelpTooltip> help = Object().FindInChildren<ButtonHelpTooltip>();
  help->OnTooltipHide += {help.Get(), [help](HelpTooltip&, bool) { help->Hide(); }};
}

void RewardBooster::OnPremiumTimeChanged(std::int64_t) {
  m_isPremiumRunning |= Profile().IsPremium();
  m_premiumTimeLeftText->Object().SetActive(Profile().IsPremium());
}

void RewardBooster::OnStepUpgradeTimeChanged(std::int64_t) {
  m_isStepUpgradeRunning |= Profile().StepUpgradeTimeLeft() > 0;
}

void RewardBooster::OnDynamicInfoChanged(const PlayerDynamicInfo& info) { m_goalValue = info.BattleEffectiveVisual; }

void RewardBooster::OnFrame() {
  const auto isNear = [this](float value) { return std::abs(m_tempValue - value) <= 0.01f; };
  ShowTime(*m_premiumTimeLeftText, Profile().PremiumTimeLeft(), m_isPremiumRunning, "0");
  ShowTime(*m_stepUpgradeTimeLeftText, Profile().StepUpgradeTimeLeft(), m_isStepUpgradeRunning,
           isNear(1) || isNear(2) ? Locale::TryGet("max_text") : "0");

  m_tempValue = Lerp(m_tempValue, m_goalValue, Clock::FrameTime());
  m_softRewardEffective->text = Format("{0}%", static_cast<int>(std::lround(m_tempValue * 100)));
  const float angle = m_minArrowAngle + m_tempValue * 0.5f * (m_maxArrowAngle - m_minArrowAngle) + Noise();
  for (const Ref<SceneObject>& arrow : {m_arrow, m_arrowShadow}) arrow->SetLocalRotation(FromEuler({0, 0, angle}));
}

float RewardBooster::Noise() {
  if (std::abs(m_tempValue - m_goalValue) > m_noiseStartDiff) return m_tempNoise = 0;
  m_tempNoise = Lerp(m_tempNoise, m_testNoise, Clock::FrameTime());
  const float x = Random::Shared().Between(0, 10), y = Random::Shared().Between(0, 10);
  return (Perlin(x, y) - 0.5f) * m_tempNoise * 2;
}

void RewardBooster::ShowTime(Text& text, std::int64_t secondsLeft, bool& isRunning, std::string_view otherwise) {
  if (secondsLeft > 0) {
    text.text = Converter::MsToFormatedString(secondsLeft * 1000);
    return;
  }
  text.text = otherwise;
  if (std::exchange(isRunning, false))
    ClientServerController::Request().Player_Update(ClientServerCommands::player_get, "");
}

void RewardBooster::OnPremiumPressed() {
  const Ref<LobbyFooter> bar = Gui().TryGet<LobbyFooter>();
  if (bar) bar->OpenMarketScreen();
}

static const Registered<RewardBooster> registered;

}  // namespace game
