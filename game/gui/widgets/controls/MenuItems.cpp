#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Makes all toggles below it one group.
class MenuItems final : public Component {
 public:
  void OnCreate() override {
    const Ref<ToggleGroup> group = Object().Find<ToggleGroup>();
    for (const Ref<Toggle>& toggle : Object().FindAllInChildren<Toggle>(Which::All)) toggle->SetGroup(group);
  }
};
const Registered<MenuItems> registered;

}  // namespace
}  // namespace game
