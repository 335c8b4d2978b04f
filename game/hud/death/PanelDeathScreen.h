#pragma once
#include <string>
#include <vector>

#include "engine/ui/UiRect.h"
#include "game/gui/GuiController.h"
#include "game/player/PlayerEvents.h"

namespace engine {
class Image;
class Text;
struct TextureImage;
}  // namespace engine

namespace game {

struct AvatarContainer;
class HpOrArmorInfo;
struct IWeaponPreset;
class RespawnButton;
class TableScoreController;

// Shows who killed the local player, with what, and when they may come back.
class PanelDeathScreen final : public GuiController {
 public:
  void Init(IGamePlayerController& localPlayer, const PlayerDeathEventData& death);  // call it right after Show

  void OnRespawnButtonClicked();
  void OnScorePressed();  // opens the score table and moves the pressed button onto it, or closes the table
  void OnPausePressed();
  bool OnAndroidBackButton() override;  // opens the menu, as for a living player

  static void Fields(auto&& field) {
    using T = PanelDeathScreen;
    GuiController::Fields(field);
    field(Names<&T::m_weaponCanvasGroup, &T::m_abilityCanvasGroup, &T::m_respawnButton, &T::m_youGotKilledText,
                &T::m_killerNameTexts, &T::m_armorAndHpBlock, &T::m_scoreBlock, &T::m_killerArmor, &T::m_killerHealth,
                &T::m_beCarefulText, &T::m_killerScoreText, &T::m_localScoreText, &T::m_killerWeaponImage,
                &T::m_activeAbilityImage, &T::m_weaponNameImage, &T::m_killerAvatar, &T::m_avatarContainer,
                &T::m_scoreButton, &T::OnScorePressed, &T::OnPausePressed>);
  }

 private:
  void ShowKiller(const PlayerDeathEventData& death);
  void ShowAbility(const IEquippedObject& ability);
  void ShowWeapon(const IEquippedObject& weapon);
  void TakePicture(SceneObject& weapon, const IWeaponPreset& preset, const std::string& skinId);
  Routine CountDown(int seconds, int secondsToRespawnByItself);

  Ref<CanvasGroup> m_weaponCanvasGroup, m_abilityCanvasGroup;
  Ref<RespawnButton> m_respawnButton;
  Ref<engine::Text> m_youGotKilledText, m_beCarefulText;
  Ref<HpOrArmorInfo> m_killerArmor, m_killerHealth;
  Ref<engine::Text> m_killerScoreText, m_localScoreText;
  std::vector<Ref<engine::Text>> m_killerNameTexts;
  Ref<SceneObject> m_armorAndHpBlock, m_scoreBlock;
  Ref<engine::TextureImage> m_killerWeaponImage;
  Ref<engine::Image> m_activeAbilityImage, m_weaponNameImage, m_killerAvatar;
  Ref<AvatarContainer> m_avatarContainer;
  Ref<engine::UiRect> m_scoreButton;

  Ref<IGamePlayerController> m_localPlayer, m_killer;
  Ref<TableScoreController> m_tableScreen;  // the open score table, or null
};

}  // namespace game
