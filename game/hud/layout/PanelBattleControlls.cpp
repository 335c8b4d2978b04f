#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/events/EventParams.h"
#include "game/hud/layout/ConfigurableElement.h"

namespace game {
namespace {

// Keeps the controls of the running battle where the player wants them.
class PanelBattleControlls final : public Component {
 public:
  void OnCreate() override {
    Bus().AddListener(BroadcasterEventCodes::ButtonsConfigurationChanged, {this, &PanelBattleControlls::RefreshLayout});
    RefreshLayout({});
  }
  static void Fields(auto&& field) { field("_elements", &PanelBattleControlls::m_elements); }

 private:
  void RefreshLayout(EventParams) { ControlsLayout::Stored().ApplyTo(m_elements); }

  std::vector<Ref<ConfigurableElement>> m_elements;
};
const Registered<PanelBattleControlls> registered;

}  // namespace
}  // namespace game
