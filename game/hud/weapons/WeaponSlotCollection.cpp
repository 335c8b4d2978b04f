#include "game/hud/weapons/WeaponSlotCollection.h"

#include <string>

#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/input/UIButtonController.h"

namespace game {

void WeaponBaseUIView::ActivateWeapon() {
  if (m_canBeSelected && !m_isSelected) Selected.Raise(*this);
}

void WeaponBaseUIView::UpdateAmmo(int clip, int rest) {
  m_labelBulletCurrent->text = std::to_string(clip);
  m_labelBulletsTotal->text = rest < 0 ? "" : std::to_string(rest);
  m_canBeSelected = clip != 0 || rest != 0;
  m_mainImage->color = m_canBeSelected ? Color() : m_deactivateColor;
}

void WeaponUIView::OnCreate() { m_mainButton->eventStartClick += {this, &WeaponUIView::ActivateWeapon}; }

void WeaponUIView::SetSelected(bool selected) {
  WeaponBaseUIView::SetSelected(selected);
  m_imageBack->sprite = selected ? m_activeSprite : m_disabledSprite;
}

void WeaponSlotCollection::SetVisible(bool visible) {
  m_visibilityCanvasGroup->SetAlpha(visible ? 1 : 0);
  m_visibilityCanvasGroup->interactable = m_visibilityCanvasGroup->blocksTouches = visible;
}

static const Registered<WeaponBaseUIView> registeredFace;
static const Registered<WeaponUIView> registered;
static const Registered<WeaponSlotCollection> registeredCollection;

}  // namespace game
