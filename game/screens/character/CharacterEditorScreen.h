#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/gui/IInventoryScreen.h"
#include "game/meta/server/PendingRequest.h"
#include "game/screens/character/EditorScreenItem.h"

namespace engine {
class Toggle;
struct Button;
}  // namespace engine

namespace game {

class EditorScreenCategody;
class InventoryPlayerView;
class InventoryPlayerViewNavigator;
class RuntimePlayerSkinController;
struct AvatarContainer;

// The wardrobe: before the mirror the player tries on owned clothes. A button keeps them on, and others see them.
class CharacterEditorScreen final : public InventoryScreen {
 public:
  void Init(InventoryCameraController&);  // call it once, after Show

  bool ShowPlayerCanvas() const override { return true; }
  bool CoversBattleButton() const override { return true; }

  void Setup(game::DisplayMode) override;
  void OnHide(bool hidden) override;
  void OnCreate() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    using T = CharacterEditorScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_defaultBodyPartOpened, &T::m_avatarImage, &T::m_avatars, &T::m_avatarButton, &T::m_useButton,
                &T::m_bodyTypeToggle, &T::m_bodyPartsTogglers, &T::m_viewNavigator, &T::m_cameraOffset,
                &T::m_headerCanvas, &T::m_contentLayout, &T::m_defaultCellSize, &T::m_torsoCellSize, &T::m_hint>);
  }

 private:
  std::vector<const PlayerSkinContainer::IBodyPart*> OwnedParts() const;  // of the chosen category, oldest first
  void RebuildItemsList();
  void OnBodyPartCategorySelected(BodyPart, bool on);
  void OnBodyPartItemSelected(const std::string& id);
  void OnBodyTypeToggleChanged(bool isMale);
  void SaveConfigurationAndSendToServer();
  void OnPlayerUpdatedBySever();
  void OnAvatarButtonPressed();
  void ShowAvatar();
  void LetApply();

  BodyPart m_defaultBodyPartOpened = BodyPart::Body;
  Ref<Image> m_avatarImage;
  Ref<AvatarContainer> m_avatars;
  Ref<Button> m_avatarButton, m_useButton;
  Ref<Toggle> m_bodyTypeToggle;
  std::vector<Ref<EditorScreenCategody>> m_bodyPartsTogglers;
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;
  Vec3 m_cameraOffset{0.45f, 0, 0};
  Ref<Canvas> m_headerCanvas;
  Ref<CarouselVerticalScroller> m_contentLayout;
  Vec2 m_defaultCellSize{0}, m_torsoCellSize{0};
  Ref<SceneObject> m_hint;  // tells where more items come from

  Ref<RuntimePlayerSkinController> m_localLobbyRuntimeSkinController;  // null: the screen isn't open in the lobby
  Ref<InventoryPlayerView> m_player3dView;
  std::optional<EditorScreenItems> m_currentItemsCollection;
  BodyPart m_currentBodyPart = BodyPart::Body;
  BodyType m_currentBodyType = BodyType::Unknown;
  std::optional<PendingRequest> m_saving;
};

}  // namespace game
