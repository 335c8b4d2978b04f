#include "game/arsenal/stage/LookView.h"

#include "engine/core/Engine.h"
#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/gui/widgets/ShopWeaponRotator.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

void LookView::Init(int weaponId, GuiWeaponFactory& factory) {
  m_factory = &factory;
  m_icon->texture = m_texture = FindController<IRenderToTextureManager>()->CreateTexture(1024, 512);
  UpdateLookView(weaponId);
}

void LookView::UpdateLookView(int weaponId, std::string_view skinId) {
  FindController<IRenderToTextureManager>()->StopContinuousRender(true);
  m_weaponObject = nullptr;
  m_icon->Enable(false);
  m_loadingView->SetActive(true);
  const ServerWeaponContainer* weapon = WeaponConfigs().Find(weaponId);
  const Ref<IWeaponPreset> preset = weapon ? GuiWeaponFactory::GetPreset(weapon->ResourceName()) : nullptr;
  if (!preset) return;
  m_factory->GetOrWait(weapon->ResourceName(), By(this, [this, preset, skin = std::string(skinId),
                                                         request = ++m_request](Ref<SceneObject> made) {
                         if (made && request == m_request) Show(*made, *preset, skin);
                       }));
}

void LookView::Show(SceneObject& weapon, const IWeaponPreset& preset, const std::string& skinId) {
  m_weaponObject = weapon;
  TryPaintWeaponGameObject(preset.SkinContainer(), weapon, skinId);
  FindController<IRenderToTextureManager>()->RenderContinuoslyTo(m_icon->texture, weapon,
                                                                 {.offset = preset.RenderingOffsets().shopOffset});
  m_icon->Enable(true);
  m_loadingView->SetActive(false);
}

void LookView::OnFrame() {
  constexpr float DegreesPerSecond = 20;
  const float turn = DegreesPerSecond * Clock::FrameTime() - m_rotator->CalculateRotation();
  if (m_weaponObject) m_weaponObject->SetLocalRotation(m_weaponObject->LocalRotation() * FromEuler({0, turn, 0}));
}

void LookView::OnDestroy() {
  if (const auto studio = FindController<IRenderToTextureManager>()) studio->StopContinuousRender(true);
  if (m_texture) m_texture->Destroy();  // else the texture would live as long as the scene
}

static const Registered<LookView> registered;

}  // namespace game
