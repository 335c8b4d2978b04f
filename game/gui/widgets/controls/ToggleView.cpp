#include "game/gui/widgets/controls/ToggleView.h"

#include "engine/ui/Text.h"

namespace game {

void ToggleView::SetText(std::string_view text) { m_textLabel->text = text; }

void ToggleView::OnCreate() {
  CurrentToggle().changed += By(this, [this](bool on) {
    if (on) eActivateToggle.Raise();
  });
}

static const Registered<ToggleView> registered;

}  // namespace game
