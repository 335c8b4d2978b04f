#include "engine/assets/Curve.h"
#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// A drop-down whose list unfolds as its arrow turns.
class UnfoldingDropdown final : public Dropdown {
 public:
  void KeepUp() override {
    Dropdown::KeepUp();
    const float target = IsOpen() ? 0 : 1;
    if (m_time == target) return;
    m_time = MoveTowards(m_time, target, m_speed * Clock::RealFrameTime());
    m_arrow->Object().SetLocalRotation(FromEuler({0, 0, 180 * (1 - m_time)}));
    m_time < 1 ? PlaceList(1 - m_activateCurve.At(m_time)) : RemoveList();
  }
  static void Fields(auto&& field) {
    Dropdown::Fields(field);
    field(Names<&UnfoldingDropdown::m_arrow, &UnfoldingDropdown::m_speed, &UnfoldingDropdown::m_activateCurve>);
  }

 private:
  void Fold() override {}  // KeepUp removes the rows once they are out of sight

  Ref<UiRect> m_arrow;
  float m_speed = 8;                      // it unfolds in 1 / speed seconds
  Curve m_activateCurve{{0, 0}, {1, 1}};  // how much is hidden, from 0 (open) to 1 (closed)
  float m_time = 1;
};
const Registered<UnfoldingDropdown> registered;

}  // namespace
}  // namespace game
