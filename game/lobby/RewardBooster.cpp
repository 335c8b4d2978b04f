#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"
#include "game/lobby/LobbyFooter.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Request.h"

namespace game {
namespace {

// A dial that shows how much battles pay now, and for how much longer.
class RewardBooster final : public BaseGameObject {
 public:
  void OnPremiumPressed() {
    const Ref<LobbyFooter> bar = Gui().TryGet<LobbyFooter>();
    if (bar) bar->OpenMarketScreen();
  }

  void OnCreate() override {
    m_tempValue = Goal();
    const Ref<ButtonHelpTooltip> help = Object().FindInChildren<ButtonHelpTooltip>();
    help->OnTooltipHide += {help.Get(), [help](HelpTooltip&, bool) { help->Hide(); }};
  }
  void OnFrame() override {
    const auto isNear = [this](float value) { return std::abs(m_tempValue - value) <= 0.01f; };
    m_premiumTimeLeftText->Object().SetActive(Profile().IsPremium());
    ShowTime(*m_premiumTimeLeftText, Profile().PremiumTimeLeft(), "0");
    ShowTime(*m_stepUpgradeTimeLeftText, Profile().StepUpgradeTimeLeft(),
             isNear(1) || isNear(2) ? Locale::TryGet("max_text") : "0");
    AskWhatBattlesBring();

    m_tempValue = Lerp(m_tempValue, Goal(), Clock::FrameTime());
    m_softRewardEffective->text = Format("{0}%", static_cast<int>(std::lround(m_tempValue * 100)));
    const float angle = m_minArrowAngle + m_tempValue * 0.5f * (m_maxArrowAngle - m_minArrowAngle) + Noise();
    for (const Ref<SceneObject>& arrow : {m_arrow, m_arrowShadow}) arrow->SetLocalRotation(FromEuler({0, 0, angle}));
  }

  static void Fields(auto&& field) {
    using T = RewardBooster;
    field(Names<&T::m_softRewardEffective, &T::m_premiumTimeLeftText, &T::m_stepUpgradeTimeLeftText, &T::m_arrow,
                &T::m_arrowShadow, &T::m_minArrowAngle, &T::m_maxArrowAngle, &T::m_testNoise, &T::m_noiseStartDiff,
                &T::OnPremiumPressed>);
  }

 private:
  static float Goal() { return Profile().PlayerDynamicInfo().BattleEffectiveVisual; }

  float Noise() {
    if (std::abs(m_tempValue - Goal()) > m_noiseStartDiff) return m_tempNoise = 0;
    m_tempNoise = Lerp(m_tempNoise, m_testNoise, Clock::FrameTime());
    const float x = Random::Shared().Between(0, 10), y = Random::Shared().Between(0, 10);
    return (Perlin(x, y) - 0.5f) * m_tempNoise * 2;
  }
  static void ShowTime(Text& text, std::int64_t secondsLeft, std::string_view otherwise) {
    text.text = secondsLeft > 0 ? Converter::MsToFormatedString(secondsLeft * 1000) : std::string(otherwise);
  }
  // Asks the server for the profile once premium or a step upgrade has ended, even if that was before this dial came.
  void AskWhatBattlesBring() {
    const bool hasAsked = std::exchange(m_hasAsked, Profile().HasRunOut());
    if (m_hasAsked && !hasAsked) ClientServerController::Request().Player_Update(ClientServerCommands::player_get, "");
  }

  Ref<Text> m_softRewardEffective, m_premiumTimeLeftText, m_stepUpgradeTimeLeftText;
  Ref<SceneObject> m_arrow, m_arrowShadow;
  float m_minArrowAngle = 90, m_maxArrowAngle = -90;  // degrees, while battles pay 0 and 200 %
  float m_testNoise = 10;                             // degrees by which the arrow trembles near its goal
  float m_noiseStartDiff = 0.1f;                      // how near that is; 0.1: 10 % on the dial

  float m_tempValue = 1, m_tempNoise = 0;
  bool m_hasAsked = false;  // the server was asked, and hasn't answered yet
};
const Registered<RewardBooster> registered;

}  // namespace
}  // namespace game
