#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/Light.h"
#include "game/foundation/BaseGameObject.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/presentation/skin/PlayerSkinController.h"

namespace game {

class UIObjectView;
struct LightProbeAsset;
struct IWeaponPreset;

// The player's character, dressed and armed as the profile says. Seen while a screen of the inventory is open.
class InventoryPlayerView : public BaseGameObject, public IInventoryPlayerView, public ISkinAnimation {
 public:
  using IInventoryPlayerView::Init;
  void Init(std::string_view screenType, bool openRewardPopup) override;
  void Open(bool openRewardPopup) override;
  void Close(Delegate<> onComplete) override;
  void Lock() { m_locked = true; }  // the character stays when the last screen closes

  void UpdateView(Delegate<> done);  // looks and weapon as the profile has them
  void UpdateSkin(bool resetConfiguration);
  void UpdateWeapon(Delegate<> done);
  void ShowInHands(int weaponId, std::string skinId, Delegate<> done);
  PlayerSkinController& SkinController() { return *m_skinController; }
  void ResetCamera();
  // Moves the camera for a screen. The last screen that asked counts, until it resets its wish.
  void SetAdditiveOffset(Tracked& screen, Vec3);
  void ResetAdditiveOffset(Tracked& screen);
  bool IsVisible() const { return m_isVisible; }
  void SetVisible(bool);
  void Reflect(bool on);        // draws the character's picture for a Mirror, even after SetVisible(false)
  void LetTurn(UIObjectView&);  // from now on fingers on this view turn the character

  const std::vector<SkinAnimInfo>& AnimInfo() const override { return m_animInfo; }
  Ref<Animator> PlayerAnimator() const override { return m_animatorPlayer; }

  void OnCreate() override;

  static void Fields(auto&& field) {
    using T = InventoryPlayerView;
    field(Names<&T::m_playerTransform, &T::m_cameraController, &T::m_headBone, &T::m_fakeShadowMeshes,
                &T::m_animatorPlayer, &T::m_weaponParent, &T::m_animInfo, &T::m_mirror>);
    field(Names<&T::m_lightProbeAsset>, Optional);
  }

 private:
  void SetActive(bool);
  void StopListening();
  void OnGuiStackChanged(GuiControllerBase&, bool opened);
  void OnPlayerUpdated();
  void Hold(SceneObject& weapon, const std::string& skinId);
  void UpdateWeaponAnimator();
  void RefreshVisibility();

  Ref<SceneObject> m_playerTransform, m_headBone, m_weaponParent;
  Ref<SceneObject> m_mirror;  // has the camera whose picture Reflect switches on
  Ref<InventoryCameraController> m_cameraController;
  std::vector<Ref<Renderer>> m_fakeShadowMeshes;  // by body type
  Ref<Animator> m_animatorPlayer;
  Ref<LightProbeAsset> m_lightProbeAsset;
  std::vector<SkinAnimInfo> m_animInfo;

  struct Offset {
    Ref<Tracked> screen;
    Vec3 offset;
  };
  std::vector<Offset> m_offsets;
  std::unique_ptr<PlayerSkinController> m_skinController;
  std::optional<LightProbe> m_light;
  Ref<SceneObject> m_currentWeaponInHands;
  Ref<IWeaponPreset> m_currentWeaponPreset;
  std::optional<BusyToken> m_loading;  // until the weapon is in the hands
  int m_lastRequest = 0;               // number of the newest request for a weapon; an older one may be answered later
  bool m_isActive = false, m_isVisible = false, m_locked = false, m_openRewardPopup = false;
};

}  // namespace game
