#include "game/gui/widgets/effects/GroupEffects.h"

#include "engine/render/Material.h"
#include "engine/ui/Graphic.h"

namespace game {
namespace {

constexpr std::string_view DesaturateKeyword = "CINDER_UI_DESATURATE";

}  // namespace

const std::vector<Ref<Material>>& UIGroupEffectBase::Materials() {
  if (m_hasMaterials) return m_materials;
  m_hasMaterials = true;
  for (const Ref<Graphic>& graphic : Graphics()) {
    if (!graphic) continue;
    graphic->material = CopyAsset(*graphic->RenderedMaterial());
    m_materials.push_back(graphic->material);
  }
  return m_materials;
}

void UIGroupEffectBase::EnableKeyword(std::string_view name) {
  for (const Ref<Material>& material : Materials()) material->SetKeyword(name, true);
}

void UIGroupEffectBase::DisableKeyword(std::string_view name) {
  for (const Ref<Material>& material : Materials()) material->SetKeyword(name, false);
}

void UIGroupEffectBase::SetFloat(std::string_view name, float value) {
  for (const Ref<Material>& material : Materials()) material->Set(name, value);
}

void UIGroupEffectBase::SetColor(std::string_view name, Color value) {
  for (const Ref<Material>& material : Materials()) material->Set(name, value);
}

void UIGroupEffectBase::OnDestroy() {
  for (const Ref<Material>& material : m_materials) {
    if (material) material->Destroy();
  }
  m_materials.clear();
}

void UIGroupColor::SetOverlayColor(Color color) {
  if (color == m_overlayColor) return;
  m_overlayColor = color;
  SetColor("_Color", color);
}

void UIGroupColor::SetDesaturationEnabled(bool enabled) {
  if (enabled) {
    EnableKeyword(DesaturateKeyword);
  } else {
    DisableKeyword(DesaturateKeyword);
  }
  SetFloat("_Desaturation", enabled ? m_desaturationValue : 0);
}

void UIGroupColor::OnEnable() {
  SetColor("_Color", m_overlayColor);
  SetDesaturationEnabled(m_desaturation);
}

void UIGroupColor::OnDisable() {
  SetColor("_Color", {});
  SetDesaturationEnabled(false);
}

std::vector<Ref<Graphic>> GlobalFadeUI::Graphics() {
  if (m_graphic.empty()) m_graphic = Object().FindAllInChildren<Graphic>();
  return m_graphic;
}

void GlobalFadeUI::OnStart() {
  const Ref<SceneObject> parent = Object().Parent();
  if (parent && parent->FindInParents<GlobalFadeUI>()) return Enable(false);
  for (const Ref<Graphic>& graphic : Graphics()) {
    if (graphic->material) continue;
    if (!m_material) m_material = CopyAsset(*graphic->RenderedMaterial());
    m_material->SetKeyword("_GRADIENT_FADE", true);
    graphic->material = m_material;
  }
}

void GlobalFadeUI::OnDestroy() {
  if (m_material) m_material->Destroy();
}

void GlobalFadeUI::OnFrame() {
  if (m_ratio == m_lastRatio && m_gradient == m_lastGradient) return;
  Shaders::Globals().Set("_GradientScroll", m_ratio);
  Shaders::Globals().Set("_GradientSharpness", m_gradient);
  Shaders::Globals().Set("_GradientDirection", m_direction == Direction::RightToLeft ? -1.0f : 1.0f);
  m_lastRatio = m_ratio;
  m_lastGradient = m_gradient;
}

void SaturatedSprite::OnStart() {
  m_copy = CopyAsset(*m_saturatedImage->RenderedMaterial());
  m_copy->Set("_Desaturate", 1.0f);
  m_saturatedImage->material = m_copy;
}

void SaturatedSprite::OnDestroy() {
  if (m_copy) m_copy->Destroy();
}

static const Registered<UIGroupColor> registeredColor;
static const Registered<GlobalFadeUI> registeredFade;
static const Registered<SaturatedSprite> registeredSprite;

}  // namespace game
