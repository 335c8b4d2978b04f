#pragma once
#include <functional>
#include <string>
#include "game/gui/GuiController.h"
#include "game/input/IInputWrapperController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct UIPageStateChanged;
class InteractionPanel;
class InventoryStartScreen;
class SpecialButton;
struct AvatarContainer;
struct LevelIconsContainer;

// The main screen of the lobby, while the player walks there. FindController finds it.
class LobbyScreen : public GuiController {
 public:
  const UIControlsContainer& Controls() const { return m_uiControls; }  // the stick
  void ChangeAvatar(int index);
  void UpdatePlayerName(const std::string& nickname);
  void UpdatePlayerData();  // health, armour and division

  void OnBattlePassButtonPressed();
  void OpenCharacterEditor();
  void OpenArsenal();
  void OpenAbilityDialog();
  void OpenNameDialog();
  void OnMailButtonPressed() { SendEmail(); }
  void SendEmail() const;  // to the game's support, with all logs

  void OnCreate() override;
  void OnStart() override;
  bool OnAndroidBackButton() override;

  static void Fields(auto&& field) {
    using T = LobbyScreen;
    GuiController::Fields(field);
    field(Names<&T::m_uiControls, &T::m_nickNameText, &T::m_avatarImage, &T::m_avatars, &T::m_hpText, &T::m_armorText,
                &T::m_divisionImage, &T::m_levelIconsContainer, &T::m_labelStatistic, &T::m_photonRoomText,
                &T::m_buttonAvatar, &T::m_buttonSettings, &T::m_groupsToHide, &T::m_interactionPanel,
                &T::m_canBuyWeapon>);
    field(Names<&T::OnBattlePassButtonPressed, &T::OpenAbilityDialog, &T::OpenNameDialog, &T::OnMailButtonPressed>);
  }

 private:
  void OnInteractionPanelStateChanged(bool open);
  void ShowWhatCanBeBought();
  void OnPageChanged(const UIPageStateChanged& change);
  void OpenFromGear(const std::function<void(InventoryStartScreen&)>& open);

  UIControlsContainer m_uiControls;
  Ref<Text> m_nickNameText, m_hpText, m_armorText, m_labelStatistic, m_photonRoomText;
  Ref<Image> m_avatarImage, m_divisionImage;
  Ref<SpecialButton> m_buttonAvatar, m_buttonSettings;
  std::vector<Ref<engine::CanvasGroup>> m_groupsToHide;  // while the menu of interactions is open
  Ref<InteractionPanel> m_interactionPanel;
  Ref<SceneObject> m_canBuyWeapon;  // seen while there is the money for a weapon or an upgrade
  Ref<AvatarContainer> m_avatars;
  Ref<LevelIconsContainer> m_levelIconsContainer;
};

}  // namespace game
