#include "game/gui/widgets/SmallWidgets.h"

#include "engine/core/Device.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void SetInteractable(Button& button, bool interactable) {
  button.interactable = interactable;
  for (const Ref<GreyOut>& effect : button.Object().FindAllInChildren<GreyOut>(Which::All))
    effect->Enable(!interactable);
}

void AvatarObject::Init(Ref<engine::Sprite> avatar, int id, std::function<void()> clicked) {
  m_image->sprite = avatar;
  m_id = id;
  Object().Find<engine::Button>()->clicked += {this, std::move(clicked)};
}

void AvatarObject::SetSelected(bool selected) { m_selectedImage->SetActive(selected); }

Ref<engine::Sprite> AvatarObject::Sprite() const { return m_image->sprite; }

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

void CustomShapedImage::OnCreate() {
  if (m_graphics && m_alphaThreshold > 0) m_graphics->touchAlpha = m_alphaThreshold;
}

float ShopWeaponRotator::CalculateRotation() {
  return std::exchange(m_dragged, 0.0f) / static_cast<float>(Device::Current().screenWidth) * 360 * m_sensitivity;
}

static const Registered<AvatarObject> registeredAvatar;
static const Registered<ContextButton> registeredContext;
static const Registered<CustomShapedImage> registeredShaped;
static const Registered<ShopWeaponRotator> registeredRotator;

}  // namespace game
