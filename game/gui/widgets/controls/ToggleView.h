#pragma once
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// Beside a toggle: tells when it is switched on, but not when it is switched off.
class ToggleView : public Component {
 public:
  Event<> eActivateToggle;

  Toggle& CurrentToggle() const { return *Object().Find<Toggle>(); }
  void ActivateToggle() { CurrentToggle().Set(true); }
  void DeactivateToggle() { CurrentToggle().Set(false); }
  void SetText(std::string_view text);

  void OnCreate() override;

  static void Fields(auto&& field) {
    field(Names<&ToggleView::eActivateToggle>);
    field(Names<&ToggleView::m_textLabel>, Optional);
  }

 private:
  Ref<Text> m_textLabel;
};

}  // namespace game
