#include <string>

#include "engine/animation/Animator.h"
#include "engine/ui/Text.h"
#include "game/battle/Objectives.h"
#include "game/foundation/ControllersManager.h"
#include "game/hud/IBattleWidget.h"

namespace game {
namespace {

// What oneself carries.
class StuffCountView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController&) override {
    const auto stuff = FindController<IStuffManager>();
    Object().SetActive(bool(stuff));
    if (!stuff) return;
    stuff->LocalStuffCountUpdated += {this, &StuffCountView::UpdateCount};
    UpdateCount(stuff->LocalPlayerStuffCount());
  }
  static void Fields(auto&& field) {
    field(Names<&StuffCountView::m_countText, &StuffCountView::m_lost, &StuffCountView::m_lostText>);
  }

 private:
  void UpdateCount(int count) {
    const int lost = std::exchange(m_count, count) - count;
    m_countText->text = std::to_string(count);
    if (lost <= 0) return;
    m_lostText->text = std::to_string(-lost);
    m_lost->SetTrigger("Show");
  }
  Ref<Text> m_countText, m_lostText;
  Ref<Animator> m_lost;
  int m_count = 0;
};
const Registered<StuffCountView> registered;

}  // namespace
}  // namespace game
