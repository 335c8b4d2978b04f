#include "game/arsenal/stage/WeaponView.h"

#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "game/arsenal/WeaponScreen.h"
#include "game/arsenal/WeaponUpgradeScreen.h"
#include "game/arsenal/stage/WeaponCameraController.h"
#include "game/arsenal/stage/WeaponRotation.h"
#include "game/arsenal/upgrade/WeaponBlock.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/TheGame.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

void WeaponView::OnCreate() {
  m_defaultMinMaxY = {m_cameraController->CameraMinY(), m_cameraController->CameraMaxY()};
  m_cameraController->IsInteractable = false;
  ControllersManager::Instance().AddController(this);
}

void WeaponView::ShowWeapon(const ServerWeaponContainer& weapon, const ShowWeaponOptions& options) {
  if (options.isNewWeapon) {
    PresentNew(weapon, options.slotIndex);
  } else {
    ShowUpgrades(weapon, options.slotIndex);
  }
  SetActive(true);
  const Delegate<GuiControllerBase&, bool> listener{this, &WeaponView::OnGuiStackChanged};
  Gui().OnGuiStackChanged -= listener;
  Gui().OnGuiStackChanged += listener;
}

void WeaponView::PutOnStage(const ServerWeaponContainer& weapon, bool isNew) {
  RequestModel(weapon);
  m_sunRays->SetActive(isNew);
  m_cameraController->SetHome(isNew ? WeaponCameraController::Home::FullScreen
                                    : WeaponCameraController::Home::Painting);
  m_weaponAnimator->Enable(isNew);
}

// Doesn't close the WeaponUpgradeScreen: after a purchase there, closing the WeaponScreen leads back to it.
void WeaponView::PresentNew(const ServerWeaponContainer& weapon, int slotIndex) {
  PutOnStage(weapon, /*isNew=*/true);
  WeaponVisible(true);
  m_weaponAnimator->SetTrigger("ShowPresentation");
  const Ref<WeaponScreen> screen = Gui().Show<WeaponScreen>();
  screen->Init(weapon, slotIndex);
  screen->Object().Find<WeaponRotation>()->Init(*m_cameraController);
}

void WeaponView::ShowUpgrades(const ServerWeaponContainer& weapon, int slotIndex) {
  Gui().Close<WeaponUpgradeScreen>();
  const Ref<WeaponUpgradeScreen> screen = Gui().Show<WeaponUpgradeScreen>();
  const Ref<WeaponRotation> rotation = screen->Object().Find<WeaponRotation>();
  rotation->Init(*m_cameraController);
  screen->Init(weapon, slotIndex);
  screen->Block()->onWidgetShow += {rotation.Get(), &WeaponRotation::WidgetShow};
  screen->Block()->onWidgetHide += {rotation.Get(), &WeaponRotation::WidgetHide};
}

// --- The model

void WeaponView::RequestModel(const ServerWeaponContainer& weapon) {
  const WeaponList& owned = Profile().WeaponList();
  m_skinId = WeaponSkinContainer::GetCurrentWeaponSkin(owned, weapon.Id());
  if (m_model && m_weaponId == weapon.Id()) return PaintWeapon(m_skinId);
  if (m_model) GameObjectExtensions::DestroyWithMaterials(*m_model);
  m_weaponId = weapon.Id();
  const auto factory = TheGame::ioc().getClass<IWeaponFactory>();
  m_preset = factory->GetWeaponPreset(weapon.ResourceName());
  factory->GetWeapon(weapon.ResourceName(), WeaponVisionType::Shop, OperationPriority::High,
                     By(this, [this, request = ++m_request](Ref<SceneObject> made) {
                       if (!made) return;
                       if (request != m_request) return GameObjectExtensions::DestroyWithMaterials(*made);
                       Place(*made);
                     }));
}

void WeaponView::Place(SceneObject& model) {
  m_model = model;
  GameObjectExtensions::SetLayer(model, m_weaponSlot->layer);
  model.SetParent(m_weaponSlot);
  if (!m_preset) return;
  model.SetLocalPosition(m_preset->PresentationPosition());
  model.SetLocalRotation(FromEuler(m_preset->PresentationRotation()));
  model.SetLocalScale(m_preset->PresentationScale());
  PaintWeapon(m_skinId);
}

void WeaponView::PaintWeapon(std::string_view skinId) {
  m_skinId = skinId;
  if (m_model && m_preset) TryPaintWeaponGameObject(m_preset->SkinContainer(), *m_model, skinId);
}

// The weapon's camera is off while the weapon is hidden.
void WeaponView::WeaponVisible(bool visible) {
  m_weaponSlot->SetActive(visible);
  m_cameraController->Camera()->Enable(visible && m_cameraController->IsInteractable);
}

// --- The camera

void WeaponView::SetAdditiveOffset(Vec3 offset, bool isLevel, float delay) {
  m_offsetChange.Stop();
  m_offsetChange = Call(delay, [this, offset, isLevel] {
    const Vec2 limits = isLevel ? Vec2(0) : m_defaultMinMaxY;
    m_cameraController->SetOffset(offset);
    m_cameraController->SetMinMaxY(limits.x, limits.y);
  });
}

void WeaponView::SetActive(bool active) {
  m_cameraController->Camera()->Enable(active && m_weaponSlot->IsSetActive());
  m_cameraController->Camera()->Object().tag = active ? "MainCamera" : "Untagged";
  m_cameraController->IsInteractable = active;
}

// Shows the weapon while a weapon's screen is the topmost inventory screen, even if a dialog lies over that.
void WeaponView::OnGuiStackChanged(GuiControllerBase&, bool) {
  const IInventoryScreen* last = nullptr;
  for (const Ref<GuiControllerBase>& view : Gui().GetStack(DisplayMode::DialogAddFront)) {
    if (const auto* screen = dynamic_cast<const IInventoryScreen*>(view.Get())) last = screen;
  }
  SetActive(dynamic_cast<const WeaponUpgradeScreen*>(last) || dynamic_cast<const WeaponScreen*>(last));
}

static const Registered<WeaponView> registered;

}  // namespace game
