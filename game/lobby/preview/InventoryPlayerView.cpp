#include "game/lobby/preview/InventoryPlayerView.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/data/weapons/RenderingOffsets.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/GuiController.h"
#include "game/gui/widgets/UIObjectView.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/LobbyEvents.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/preview/ShopWepaonController.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/rendering/scene/SceneHelpers.h"
#include "game/rendering/studio/LightProbeAsset.h"
#include "game/session/IConnectionController.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

// Screens to close as the inventory opens: they would stay below it, with cameras of their own.
constexpr std::string_view ScreensThatMakeRoom[] = {"ProfileScreen", "MarketScreen", "BattlePassScreen"};

void CloseWhatMakesRoom() {
  Gui().CloseAll(
      [](const GuiControllerBase& view) { return std::ranges::count(ScreensThatMakeRoom, NameOf(view)) > 0; });
}

void ActivateSuns(bool on) {
  const auto suns = FindController<SceneDirectionalLightManager>();
  if (!suns) return CinderLog::LogWarning("sceneLightController not initialized yet");
  suns->ActivateLights(on);
}

}  // namespace

void InventoryPlayerView::OnCreate() {
  const auto skins = FindController<ISkinsSceneController>();
  const SkinRoots roots{.tpvRoot = m_playerTransform, .headBone = m_headBone};
  m_skinController =
      std::make_unique<PlayerSkinController>(*skins, skins->AvailableSkins().front()->bodyType, roots, this);
  m_skinController->LoadConfiguration();
  m_skinController->UpdateTPVSkins();
  if (m_lightProbeAsset) m_light = LightProbeGrabTool::LoadProbe(*m_lightProbeAsset);
  m_cameraController->IsInteractable = false;
  RefreshVisibility();
  Broadcaster::On<PlayerUpdatedByServer>() += {this, &InventoryPlayerView::OnPlayerUpdated};
  ControllersManager::Instance().AddController(this);
}

void InventoryPlayerView::Init(std::string_view screenType, bool openRewardPopup) {
  Open(openRewardPopup);
  Gui().Show(screenType);
}

void InventoryPlayerView::Open(bool openRewardPopup) {
  m_openRewardPopup |= openRewardPopup;  // once true, it stays so until the scene ends
  if (!m_isActive) ResetCamera();
  SetActive(true);
  const Delegate<GuiControllerBase&, bool> listener{this, &InventoryPlayerView::OnGuiStackChanged};
  Gui().OnGuiStackChanged -= listener;
  Gui().OnGuiStackChanged += listener;
}

void InventoryPlayerView::Close(Delegate<> onComplete) {
  StopListening();
  Gui().Close<IInventoryScreen>();
  SetActive(false);
  onComplete();
}

void InventoryPlayerView::StopListening() {
  Gui().OnGuiStackChanged -= {this, &InventoryPlayerView::OnGuiStackChanged};
}

void InventoryPlayerView::SetActive(bool active) {
  m_cameraController->IsInteractable = active;
  SetVisible(active);
  m_cameraController->Camera()->Object().tag = active ? "MainCamera" : "Untagged";
  ActivateSuns(!active);
  Broadcaster::Raise(EnableMainRenderer{!active});
  m_isActive = active;
  if (active) {
    CloseWhatMakesRoom();
    m_loading.emplace("LOADING");
    UpdateView({this, [this] { m_loading.reset(); }});
    m_cameraController->Camera()->Object().SetActive(true);
    return;
  }
  StopListening();
  m_loading.reset();
  if (m_openRewardPopup) {
    return FindController<IConnectionController>()->StartJoinLobbyRoom();
  }
  m_cameraController->Camera()->Object().SetActive(false);
  Gui().TryGetOrCreate<LobbyScreen>(DisplayMode::Screen);
}

void InventoryPlayerView::OnGuiStackChanged(GuiControllerBase&, bool) {
  const IInventoryScreen* last = nullptr;
  IInventoryPlayerViewOperator* turning = nullptr;
  for (const Ref<GuiControllerBase>& view : Gui().GetStack(DisplayMode::DialogAddFront)) {
    if (const auto* screen = dynamic_cast<const IInventoryScreen*>(view.Get())) last = screen;
    if (auto* found = dynamic_cast<IInventoryPlayerViewOperator*>(view.Get())) turning = found;
  }
  m_cameraController->IsInteractable = last && last->ShowPlayerCanvas();
  if (last) {
    SetVisible(last->ShowPlayerCanvas());
    m_cameraController->Camera()->Object().SetActive(last->CameraActive());
  } else if (m_locked) {
    StopListening();
  } else {
    SetActive(false);
  }
  if (turning) turning->SetCameraController(*m_cameraController);
}

void InventoryPlayerView::OnPlayerUpdated() {
  if (m_isActive) UpdateView({});
}

void InventoryPlayerView::UpdateView(Delegate<> done) {
  UpdateSkin(true);
  UpdateWeapon(std::move(done));
}

void InventoryPlayerView::UpdateSkin(bool resetConfiguration) {
  if (resetConfiguration) m_skinController->LoadConfiguration();
  m_skinController->UpdateTPVSkins();
  m_skinController->ChangeRenderersProps(Object().layer, m_light ? &*m_light : nullptr);
  UpdateWeaponAnimator();
  RefreshVisibility();
}

void InventoryPlayerView::UpdateWeapon(Delegate<> done) {
  const EquippedWeaponData& weapon = Equipment().MainWeapons().front();
  ShowInHands(weapon.ServerData.Id(), weapon.SkinId, std::move(done));
}

void InventoryPlayerView::ShowInHands(int weaponId, std::string skinId, Delegate<> done) {
  const ServerWeaponContainer* weapon = WeaponConfigs().Find(weaponId);
  if (!weapon) {
    CinderLog::LogError("Unable to find preset with id {0}", weaponId);
    return done();
  }
  const auto factory = TheGame::ioc().getClass<IWeaponFactory>();
  m_currentWeaponPreset = factory->GetWeaponPreset(weapon->ResourceName());
  const Ref<InventoryPlayerView> self = this;
  const int request = ++m_lastRequest;
  factory->GetWeapon(weapon->ResourceName(), WeaponVisionType::Shop, OperationPriority::Medium,
                     {[self, skinId, done, request](Ref<SceneObject> made) {
                       const bool isWanted = self && self->m_lastRequest == request;
                       if (made) isWanted ? self->Hold(*made, skinId) : made->Destroy();
                       done();
                     }});
}

void InventoryPlayerView::Hold(SceneObject& weapon, const std::string& skinId) {
  if (m_currentWeaponInHands) GameObjectExtensions::DestroyWithMaterials(*m_currentWeaponInHands);
  m_currentWeaponInHands = weapon;
  GameObjectExtensions::SetLayer(weapon, Object().layer);
  weapon.SetParent(m_weaponParent);
  if (m_currentWeaponPreset) {
    TryPaintWeaponGameObject(m_currentWeaponPreset->SkinContainer(), weapon, skinId);
    const auto& offsets = m_currentWeaponPreset->RenderingOffsets().inventoryViewOffsets;
    const auto body = static_cast<std::size_t>(m_skinController->BodyType());
    const auto offset = body < offsets.size() ? offsets[body] : RenderingOffsets::PositionRotationScale{};
    offset.Place(weapon);
  }
  if (const auto mesh = weapon.FindInChildren<Renderer>(); mesh && m_light) {
    mesh->probes = Renderer::Probes::Custom;
    mesh->customProbe = *m_light;
  }
  UpdateWeaponAnimator();
  RefreshVisibility();
}

void InventoryPlayerView::UpdateWeaponAnimator() {
  if (!m_currentWeaponInHands) return;
  const auto shop = m_currentWeaponInHands->Find<ShopWepaonController>();
  if (shop) shop->TrySetOverrideController(m_skinController->BodyType(), m_animatorPlayer);
}

void InventoryPlayerView::SetVisible(bool visible) {
  m_isVisible = visible;
  RefreshVisibility();
}

void InventoryPlayerView::Reflect(bool on) {
  m_mirror->SetActive(on);
  RefreshVisibility();
}

void InventoryPlayerView::LetTurn(UIObjectView& picture) {
  picture.Init(*m_mirror->Find<engine::Camera>(), *m_playerTransform->Parent());
}

void InventoryPlayerView::RefreshVisibility() {
  const bool isSeen = m_isVisible || m_mirror->IsSetActive();
  m_skinController->EnableThirdPersonRenderers(isSeen);
  if (m_currentWeaponInHands) m_currentWeaponInHands->SetActive(isSeen);
  for (std::size_t body = 0; body < m_fakeShadowMeshes.size(); ++body) {
    m_fakeShadowMeshes[body]->Enable(isSeen &&
                                     static_cast<int>(body) == static_cast<int>(m_skinController->BodyType()));
  }
}

void InventoryPlayerView::ResetCamera() { m_cameraController->ResetTransform(); }

void InventoryPlayerView::SetAdditiveOffset(Tracked& screen, Vec3 offset) {
  m_offsets.push_back({screen, offset});
  m_cameraController->SetOffset(offset);
}

void InventoryPlayerView::ResetAdditiveOffset(Tracked& screen) {
  std::erase_if(m_offsets, [&](const Offset& each) { return !each.screen || each.screen == &screen; });
  m_cameraController->SetOffset(m_offsets.empty() ? Vec3(0) : m_offsets.back().offset);
}

static const Registered<InventoryPlayerView> registered;

}  // namespace game
