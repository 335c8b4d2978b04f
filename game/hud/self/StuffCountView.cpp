#include <string>

#include "engine/animation/Animator.h"
#include "engine/ui/Text.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/Objectives.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/self/BarController.h"

namespace game {
namespace {

// How much the local player carries, of what the team needs to win.
class StuffCountView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController&) override {
    const auto stuff = FindController<IStuffManager>();
    const auto mode = FindController<IBattleModeController>();
    Object().SetActive(stuff && mode);
    if (!stuff || !mode) return;
    m_carried->SetMax(mode->MaxPoints());
    m_carried->SetCurrent(m_count = stuff->LocalPlayerStuffCount());
    stuff->LocalStuffCountUpdated += {this, &StuffCountView::UpdateCount};
  }
  static void Fields(auto&& field) {
    using T = StuffCountView;
    field(Names<&T::m_carried, &T::m_gainedColor, &T::m_lost, &T::m_lostText>);
  }

 private:
  void UpdateCount(int count) {
    const int lost = std::exchange(m_count, count) - count;
    m_carried->SetCurrent(count);
    if (lost < 0) m_carried->ResizeAnimation({.newColor = m_gainedColor});
    if (lost <= 0) return;
    m_lostText->text = std::to_string(-lost);
    m_lost->SetTrigger("Show");
  }

  Ref<BarController> m_carried;
  Color m_gainedColor;
  Ref<Text> m_lostText;
  Ref<Animator> m_lost;
  int m_count = 0;
};
const Registered<StuffCountView> registered;

}  // namespace
}  // namespace game
