#include "game/foundation/events/Bus.h"
#include "game/hud/layout/ConfigurableElement.h"
#include "game/hud/layout/ControlsLayout.h"

namespace game {
namespace {

// Keeps the controls of the running battle where the player wants them.
class PanelBattleControlls final : public Component {
 public:
  void OnCreate() override {
    Bus::On<LayoutChanged>() += {this, &PanelBattleControlls::RefreshLayout};
    RefreshLayout();
  }
  static void Fields(auto&& field) { field("_elements", &PanelBattleControlls::m_elements); }

 private:
  void RefreshLayout() { ControlsLayout::Stored().ApplyTo(m_elements); }

  std::vector<Ref<ConfigurableElement>> m_elements;
};
const Registered<PanelBattleControlls> registered;

}  // namespace
}  // namespace game
