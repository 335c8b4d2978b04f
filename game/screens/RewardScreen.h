#pragma once
#include <optional>
#include <string>

#include "game/battle/BattleFinishedData.h"
#include "game/data/IconContainers.h"
#include "game/gui/GuiController.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/dialogs/BusyToken.h"

namespace engine {
class Image;
class Text;
class UiRect;
}  // namespace engine

namespace game {

class LobbyFooter;

// What a battle has brought, and the way back to the lobby.
class RewardScreen final : public GuiController, public IInventoryScreen {
 public:
  std::string ScreenName() const override { return m_screenName; }
  bool ShowPlayerCanvas() const override { return false; }
  bool CameraActive() const override { return false; }

  void OnTakeRewardPressed();
  void OnShowAgainPressed();

  void Setup(game::DisplayMode mode) override;
  void OnHide(bool hidden) override;
  void Close() override;  // returns to the lobby, unless another screen follows

  static void Fields(auto&& field) {
    using T = RewardScreen;
    GuiController::Fields(field);
    field(Names<&T::m_avatarContainer, &T::m_levelIconsContainer, &T::m_leftPanel, &T::m_firstPlaceBlock,
                &T::m_firstPlaceScoreText, &T::m_teamWinBlock, &T::m_teamWinScoreText, &T::m_mainPanel,
                &T::m_pointsEarnedText>);
    field(Names<&T::m_xpBarBack, &T::m_xpBarFill, &T::m_xpGainedText, &T::m_leftXpText, &T::m_rightXpText,
                &T::m_currentDivisionImage, &T::m_currentLevelObject, &T::m_currentLevelExtraImage,
                &T::m_nextDivisionImage, &T::m_nextLevelObject, &T::m_nextLevelExtraImage>);
    field(Names<&T::m_rewardsParent, &T::m_softReward, &T::m_softRewardText, &T::m_hardReward, &T::m_hardRewardText,
                &T::m_avatarReward, &T::m_avatarRewardImage, &T::m_characterSkinReward, &T::m_characterSkinRewardImage,
                &T::m_characterSkinRewardBackground, &T::m_weaponSkinReward, &T::m_weaponSkinRewardImage>);
    field(
        Names<&T::m_baseHeight, &T::m_torsoHeight, &T::m_xpFillTime, &T::OnTakeRewardPressed, &T::OnShowAgainPressed>);
  }

 private:
  Routine WaitForReward();
  void Show(const game::MatchReward& reward);
  void ShowBar(const game::MatchReward::Reward& gained);
  void ShowMoney();  // the player's present money
  void ShowBonuses(const game::MatchReward& reward);
  void ShowExperience(int gained);
  void ShowBadge(std::size_t tier, Image& division, SceneObject& level, Image& levelImage);
  Routine FillBar(float from, float to);
  Routine Count(Ref<Text> text, int amount, float delay);  // counts from 0 up to `amount`

  // Adds a card for a skin or avatar. The functions below fill a card's template and return it; null: unknown id.
  void AddCard(const game::MatchReward::SkinReward& won);
  Ref<SceneObject> FillCharacterSkin(const game::MatchReward::SkinReward& won);
  Ref<SceneObject> FillAvatar(int id);
  Ref<SceneObject> FillWeaponSkin(int id);

  Ref<AvatarContainer> m_avatarContainer;
  Ref<LevelIconsContainer> m_levelIconsContainer;
  Ref<SceneObject> m_leftPanel, m_firstPlaceBlock, m_teamWinBlock;
  Ref<UiRect> m_mainPanel;
  Ref<Text> m_firstPlaceScoreText, m_teamWinScoreText, m_pointsEarnedText;

  Ref<UiRect> m_xpBarBack, m_xpBarFill;
  Ref<Text> m_xpGainedText, m_leftXpText, m_rightXpText;
  Ref<Image> m_currentDivisionImage, m_currentLevelExtraImage, m_nextDivisionImage, m_nextLevelExtraImage;
  Ref<SceneObject> m_currentLevelObject, m_nextLevelObject;
  float m_xpFillTime = 0.6f;  // seconds; 0: at once

  Ref<SceneObject> m_rewardsParent, m_softReward, m_hardReward;
  Ref<Text> m_softRewardText, m_hardRewardText;
  Ref<SceneObject> m_avatarReward, m_characterSkinReward, m_weaponSkinReward;  // templates of cards
  Ref<Image> m_avatarRewardImage, m_characterSkinRewardImage, m_weaponSkinRewardImage;
  Ref<UiRect> m_characterSkinRewardBackground;
  float m_baseHeight = 0, m_torsoHeight = 0;

  std::string m_screenName;
  Ref<LobbyFooter> m_footer;
  std::optional<BusyToken> m_busy;
  bool m_isLevelUp = false;
  bool m_leadsOn = false;  // true: another screen follows instead of the lobby
};

}  // namespace game
