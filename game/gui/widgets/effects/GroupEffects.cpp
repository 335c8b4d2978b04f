#include "game/gui/widgets/effects/GroupEffects.h"

#include "engine/render/Material.h"

namespace game {

void UIGroupColor::Paint(const Color& color) {
  if (m_materials.empty()) {
    for (const Ref<Graphic>& graphic : m_targetGraphics) {
      m_materials.push_back(graphic->material = CopyAsset(*graphic->RenderedMaterial()));
    }
  }
  for (const Ref<Material>& material : m_materials) material->Set("_Color", color);
}

void UIGroupColor::OnDestroy() {
  for (const Ref<Material>& material : m_materials) material->Destroy();
}

void GlobalFadeUI::OnStart() {
  for (const Ref<Graphic>& graphic : Object().FindAllInChildren<Graphic>()) {
    if (!m_material) m_material = CopyAsset(*graphic->RenderedMaterial());
    m_material->SetKeyword("_GRADIENT_FADE", true);
    graphic->material = m_material;
  }
}

void GlobalFadeUI::OnDestroy() {
  if (m_material) m_material->Destroy();
}

void GlobalFadeUI::OnFrame() {
  if (std::exchange(m_lastRatio, m_ratio) != m_ratio) Shaders::Globals().Set("_GradientScroll", m_ratio);
}

static const Registered<UIGroupColor> registeredColor;
static const Registered<GlobalFadeUI> registeredFade;

}  // namespace game
