#pragma once
#include <string>
#include <vector>

#include "game/data/IconContainers.h"
#include "game/gui/GuiController.h"
#include "game/gui/IInventoryScreen.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct ActiveAbility;
struct RemoteTierConfig;
class ServerWeaponContainer;

// The highest level that this device has shown to its player; 0: none yet.
int ToldLevel();
void KeepToldLevel();  // stores that the player's present level was shown

// Shows the player's new level, and all that has opened since ToldLevel(): a battle may bring two levels.
class LevelUpScreen final : public GuiController, public IInventoryScreen {
 public:
  void Setup(game::DisplayMode mode) override;
  void Init(std::string screenName) { m_screenName = std::move(screenName); }  // the title tells how the battle ended

  std::string ScreenName() const override { return m_screenName; }
  bool ShowPlayerCanvas() const override { return false; }
  bool CameraActive() const override { return false; }

  void OnContinuePressed() { Close(); }
  void OnArsenalPressed();
  void Close() override;  // returns to the lobby, unless another screen follows

  static void Fields(auto&& field) {
    using T = LevelUpScreen;
    GuiController::Fields(field);
    field(
        Names<&T::m_levelIconsContainer, &T::m_divisionNames, &T::m_levelUpGroup, &T::m_levelNameText, &T::m_levelIcon,
              &T::m_divisionGroup, &T::m_divisionNameText, &T::m_divisionImage, &T::m_armorText, &T::m_healthText>);
    field(Names<&T::m_rewardGroup, &T::m_rewardsParent, &T::m_weaponCardExample, &T::m_weaponPreview, &T::m_weaponName,
                &T::m_weaponPrice, &T::m_weaponMissing, &T::m_abilityCard, &T::m_abilityImage, &T::m_abilityName,
                &T::OnContinuePressed, &T::OnArsenalPressed>);
  }

 private:
  void ShowPlay(bool isShown);                                 // shows or hides the right end of the lobby's bar
  std::string NameOfTier(const RemoteTierConfig& tier) const;  // "Spark, ii"
  void AddCard(const ServerWeaponContainer& weapon);
  void AddCard(const ActiveAbility& ability);

  Ref<LevelIconsContainer> m_levelIconsContainer;
  std::vector<std::string> m_divisionNames;  // keys of texts
  Ref<SceneObject> m_levelUpGroup, m_divisionGroup;
  Ref<Text> m_levelNameText, m_divisionNameText, m_armorText, m_healthText;
  Ref<Image> m_levelIcon, m_divisionImage;

  Ref<SceneObject> m_rewardGroup, m_rewardsParent, m_weaponCardExample, m_abilityCard;
  Ref<Image> m_weaponPreview, m_weaponName, m_abilityImage;
  Ref<Text> m_weaponPrice, m_weaponMissing, m_abilityName;
  std::string m_screenName;
  bool m_leadsOn = false;  // true: another screen follows instead of the lobby
};

}  // namespace game
