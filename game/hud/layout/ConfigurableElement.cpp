#include "game/hud/layout/ConfigurableElement.h"

#include "engine/ui/UiRect.h"

namespace game {

Vec2 ConfigurableElement::AnchoredPosition() const { return RectOf(Object())->AnchoredPosition(); }

void ConfigurableElement::SetScale(float scale) {
  UiRect& rect = *RectOf(Object());
  if (!m_referencedSize) m_referencedSize = rect.Size();
  m_scale = scale;
  rect.SetSize(*m_referencedSize * scale);
}

void ConfigurableElement::Restore(const ControlsLayout::ElementData& data) {
  SetScale(data.Scale);
  m_defaulfAncoredPosition = data.AnchoredPosition;
  RectOf(Object())->SetAnchoredPosition(data.AnchoredPosition);
}

static const Registered<ConfigurableElement> registered;

}  // namespace game
