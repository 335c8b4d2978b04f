#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// A toggle that unfolds a menu of toggles. While the menu is open one of them is on, at first the topmost.
class CustomDropdown final : public Component {
 public:
  void OnCreate() override {
    const Column& rows = *m_subMenu->Object().Find<Column>();
    m_openHeight = rows.Needs(1).preferred + rows.spacing;
    SetHeight(0);
    Object().Find<Toggle>()->changed += {this, &CustomDropdown::SetActiveSubmenu};
  }

  static void Fields(auto&& field) {
    using T = CustomDropdown;
    field(Names<&T::m_subMenu, &T::m_arrow, &T::m_speed, &T::m_activateCurve>);
  }

 private:
  void SetActiveSubmenu(bool on) {
    ToggleGroup& group = *m_subMenu->Object().Find<ToggleGroup>();
    group.SetAllOff();
    group.allowAllOff = !on;
    if (on) m_subMenu->Object().FindInChildren<Toggle>()->Set(true);
    StopRoutines();
    StartRoutine(Fold(on ? 0 : 1));
  }
  Routine Fold(float target) {
    for (;; co_await nextFrame()) {
      m_time = MoveTowards(m_time, target, m_speed * 10 * Clock::FrameTime());
      SetHeight(m_openHeight * (1 - m_activateCurve.At(m_time)));
      m_arrow->Object().SetLocalRotation(FromEuler({0, 0, 180 * m_time}));
      if (m_time == target) co_return;
    }
  }
  void SetHeight(float height) { m_subMenu->SetSize({m_subMenu->Size().x, height}); }

  Ref<UiRect> m_subMenu, m_arrow;
  float m_speed = 3;                      // it folds in 1 / (10 * speed) seconds
  Curve m_activateCurve{{0, 0}, {1, 1}};  // how much is hidden, from 0 (open) to 1 (closed)
  float m_time = 0, m_openHeight = 0;
};
const Registered<CustomDropdown> registered;

}  // namespace
}  // namespace game
