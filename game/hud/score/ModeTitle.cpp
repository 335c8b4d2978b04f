#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/Objectives.h"
#include "game/data/ModeData.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/score/AbstractTimerView.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"

namespace game {
namespace {

// Base of texts that are shown as a battle begins, and then fade.
class Opening : public AbstractTimerView {
 public:
  static void Fields(auto&& field) { field(Names<&Opening::m_showingTime, &Opening::m_fadeTime>); }

 protected:
  bool IsPlayed() const override { return Mode().TimeToEnd() > LastSeconds + m_fadeTime; }
  void OnActive() override { StartRoutine(Show()); }

  float m_showingTime = 0;  // seconds until the text begins to fade

 private:
  Routine Show() {
    for (; m_showingTime > 0 && Opening::IsPlayed(); m_showingTime -= Clock::FrameTime()) co_await nextFrame();
    const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
    for (float left = m_fadeTime; left > 0; left -= Clock::FrameTime()) {
      group->SetAlpha(left / m_fadeTime);
      co_await nextFrame();
    }
    Object().SetActive(false);
  }

  float m_fadeTime = 1;  // seconds
};

// Tells what the battle is about. In battles with a wagon, WagonModeViewsController does that instead.
class ModeTitle final : public Opening {
  bool IsPlayed() const override { return Opening::IsPlayed() && !FindController<IWagonController>(); }
  void OnActive() override {
    Object().FindInChildren<Text>()->text = Locale::TryGet(ModeData::Of(Mode().CurrentMode()).title);
    Opening::OnActive();
  }
};
const Registered<ModeTitle> registered;

// Explains how to walk and fire in a player's first battle, until the first shot.
class FirstSteps final : public Opening {
  bool IsPlayed() const override { return Opening::IsPlayed() && Profile().BattleCount() == 0; }
  void OnActive() override {
    Broadcaster::On<Shooted>() += {this, [this] { m_showingTime = 0; }};
    Opening::OnActive();
  }
};
const Registered<FirstSteps> registeredFirstSteps;

}  // namespace
}  // namespace game
