#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "game/battle/Objectives.h"
#include "game/data/GameModes.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/score/ModePanel.h"

namespace game {
namespace {

// Says as a battle begins what it is about; then it fades. At a wagon one is told what to do instead.
class ModeTitle final : public ModePanel {
 public:
  static void Fields(auto&& field) { field(Names<&ModeTitle::m_showingTime, &ModeTitle::m_fadeTime>); }

 private:
  bool IsPlayed() const override { return !FindController<IWagonController>(); }
  void OnActive() override {
    Object().FindInChildren<Text>()->text = Locale::TryGet(GameMode::Of(Mode().CurrentMode()).title);
    StartRoutine(Show());
  }
  Routine Show() {
    co_await seconds(m_showingTime);
    const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
    for (float left = m_fadeTime; left > 0; left -= Clock::FrameTime()) {
      group->SetAlpha(left / m_fadeTime);
      co_await nextFrame();
    }
    Object().SetActive(false);
  }

  float m_showingTime = 0, m_fadeTime = 1;  // seconds
};
const Registered<ModeTitle> registered;

}  // namespace
}  // namespace game
