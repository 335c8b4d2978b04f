#include "game/gui/widgets/SmallWidgets.h"

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void AvatarObject::Init(Ref<engine::Sprite> avatar, int id, std::function<void()> clicked) {
  m_image->sprite = avatar;
  m_id = id;
  Object().Find<engine::Button>()->clicked += {this, std::move(clicked)};
}

void AvatarObject::SetSelected(bool selected) { m_selectedImage->SetActive(selected); }

Ref<engine::Sprite> AvatarObject::Sprite() const { return m_image->sprite; }

void CustomShapedImage::OnCreate() {
  if (m_graphics && m_alphaThreshold > 0) m_graphics->touchAlpha = m_alphaThreshold;
}

static const Registered<AvatarObject> registeredAvatar;
static const Registered<CustomShapedImage> registeredShaped;

}  // namespace game
