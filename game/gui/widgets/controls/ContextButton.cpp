#include "game/gui/widgets/controls/ContextButton.h"

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void ContextButton::Init(int index, std::function<void(ContextButton&)> onButtonPressed) {
  if (m_button) return CinderLog::LogWarning("Button already inited");
  m_button = Object().Find<engine::Button>();
  m_index = index;
  m_button->clicked += {this, [this, onButtonPressed] { onButtonPressed(*this); }};
  m_button->interactable = true;
}

void ContextButton::SetInteractable(bool interactable) { m_button->interactable = interactable; }

void ContextButton::SetLabel(std::string_view value) {
  m_label->text = value;
  m_image->sprite = m_spritesMap.GetSprite(value);
}

static const Registered<ContextButton> registered;

}  // namespace game
