#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Format.h"
#include "game/hud/IBattleWidget.h"

namespace game {
namespace {

// Base of signs that change with each second of the match's clock.
class ClockView : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController&) override { m_mode = FindController<IBattleModeController>(); }
  void OnFrame() override {
    constexpr float Longest = 1e6f;  // no int could hold the time of a battle without an end
    const int now = m_mode ? static_cast<int>(std::min(m_mode->TimeToEnd(), Longest)) : Unknown;
    if (now != std::exchange(m_shown, now)) OnSecondTick(now);
  }

 protected:
  virtual void OnSecondTick(int timeToEnd) = 0;
  Ref<IBattleModeController> m_mode;

 private:
  static constexpr int Unknown = -1;
  int m_shown = Unknown;
};

class TimerView final : public ClockView {
 public:
  static void Fields(auto&& field) { field(Names<&TimerView::m_timerText>); }

 private:
  void OnSecondTick(int timeToEnd) override {
    constexpr int Endless = 9999;
    const bool isShown = timeToEnd < Endless;
    m_timerText->text = isShown ? TimeUtils::GetMTimeStr(static_cast<float>(std::max(timeToEnd, 0))) : "";
    Object().Find<Graphic>()->Enable(isShown);  // hides the background with the text
  }
  Ref<Text> m_timerText;
};
const Registered<TimerView> registeredTimer;

// Counts the last five seconds in large numbers.
class TimeToEndLabel final : public ClockView {
  void OnSecondTick(int timeToEnd) override {
    const bool isNearEnd = timeToEnd > 0 && timeToEnd < 6 && m_mode->IsBattleInProgress();
    Object().Find<CanvasGroup>()->SetAlpha(isNearEnd ? 1 : 0);
    if (isNearEnd) Object().FindInChildren<Text>()->text = std::to_string(timeToEnd);
  }
};
const Registered<TimeToEndLabel> registeredLastSeconds;

// Tells how long it takes until the battle begins.
class StartBattleLabel final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController&) override {
    const auto mode = FindController<IBattleModeController>();
    if (!mode) return;
    mode->SecondsToStartChanged += {this, &StartBattleLabel::OnSecondsToStartChanged};
    OnSecondsToStartChanged(mode->SecondsToStart());
  }

 private:
  void OnSecondsToStartChanged(int seconds) {
    Object().Find<CanvasGroup>()->SetAlpha(seconds > 0 ? 1 : 0);
    if (seconds > 0) Object().FindChild("seconds")->Find<Text>()->text = std::to_string(seconds);
  }
};
const Registered<StartBattleLabel> registeredStart;

// Tells that nobody is there to fight yet. Developers don't see it: they are alone on purpose.
class WaitingOtherPlayersLabel final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController&) override {
    const auto mode = FindController<IBattleModeController>();
    m_battle = FindController<IBattleSceneController>();
    if (!m_battle || !mode || IsForDevelopers(mode->CurrentMode())) return;
    m_battle->PlayerInfoChanged += {this, &WaitingOtherPlayersLabel::Update};
    Update();
  }

 private:
  void Update() { Object().Find<CanvasGroup>()->SetAlpha(m_battle->EnemyModels().empty() ? 1 : 0); }
  Ref<IBattleSceneController> m_battle;
};
const Registered<WaitingOtherPlayersLabel> registeredWaiting;

}  // namespace
}  // namespace game
