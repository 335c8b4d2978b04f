#include "game/hud/death/PanelDeathScreen.h"

#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/battle/BattleEvents.h"
#include "game/data/IconContainers.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/death/HpOrArmorInfo.h"
#include "game/hud/death/RespawnButton.h"
#include "game/hud/score/TableScoreController.h"
#include "game/player/IGamePlayerController.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

void PanelDeathScreen::Init(IGamePlayerController& localPlayer, const PlayerDeathEventData& death) {
  m_localPlayer = localPlayer;
  m_killer = death.Killer;
  ShowKiller(death);
  m_respawnButton->Clicked += {this, &PanelDeathScreen::OnRespawnButtonClicked};
  m_respawnButton->ResetView();
  m_respawnButton->SetSecondsLeft(death.Seconds);
  m_respawnButton->SetInteractable(false);
  StartRoutine(CountDown(death.Seconds, death.AutoRespawnSeconds));
  localPlayer.LocalPlayerRespawned += {this, &PanelDeathScreen::Close};
  Broadcaster::On<BattleFinished>() += {this, &PanelDeathScreen::Close};
}

// --- Who has killed the player, and with what

void PanelDeathScreen::ShowKiller(const PlayerDeathEventData& death) {
  if (death.Killer) m_killerAvatar->overrideSprite = m_avatarContainer->At(death.Killer->CurrentAvatarIndex());
  for (const Ref<engine::Text>& name : m_killerNameTexts) name->text = death.KillerName;
  m_killerArmor->Initialize(death.KillerArmor, death.KillerMaxArmor);
  m_killerHealth->Initialize(death.KillerHealth, death.KillerMaxHealth);
  // The names mislead: YourScoreVsKiller is how often the killer has killed the player, KillerScoreVsYou how often it
  // was the other way round.
  m_killerScoreText->text = std::to_string(death.YourScoreVsKiller);
  m_localScoreText->text = std::to_string(death.KillerScoreVsYou);

  const bool isAbility = dynamic_cast<const AbilityModel*>(death.KillerWeapon) != nullptr;
  m_abilityCanvasGroup->Object().SetActive(isAbility);
  m_weaponCanvasGroup->Object().SetActive(death.KillerWeapon && !isAbility);
  m_killerWeaponImage->Object().SetActive(false);
  if (isAbility) {
    ShowAbility(*death.KillerWeapon);
  } else if (death.KillerWeapon) {
    ShowWeapon(*death.KillerWeapon);
  }

  m_armorAndHpBlock->SetActive(!death.Suicide);
  m_scoreBlock->SetActive(!death.Suicide);
  m_beCarefulText->Object().SetActive(death.Suicide);
  if (!death.Suicide) return;
  m_youGotKilledText->text = Locale::TryGet("killed_by_oneself");
  m_weaponNameImage->Enable(false);
}

void PanelDeathScreen::ShowAbility(const IEquippedObject& ability) {
  const Ref<IEquipablePreset> preset = ability.Preset();
  const auto* active = dynamic_cast<const ActiveAbility*>(preset.Get());
  if (!active) return;
  m_activeAbilityImage->sprite = TheGame::ioc().getClass<IResourceManager>()->GetResource<Sprite>(active->IconName());
}

void PanelDeathScreen::ShowWeapon(const IEquippedObject& weapon) {
  const Ref<IEquipablePreset> equipable = weapon.Preset();
  const auto* preset = dynamic_cast<const IWeaponPreset*>(equipable.Get());
  if (!preset) return;
  const auto* preview = WeaponsPreviewContainer::Find(preset->PrefabName());
  m_weaponNameImage->Enable(preview && preview->SpriteName);
  if (preview) m_weaponNameImage->sprite = preview->SpriteName;

  const auto* main = dynamic_cast<const MainWeaponModel*>(&weapon);
  const std::string skinId = main ? main->SkinId : "";
  TheGame::ioc().getClass<IWeaponFactory>()->GetWeapon(
      preset->PrefabName(), WeaponVisionType::Shop, OperationPriority::High,
      By(this, [this, equipable, skinId](Ref<SceneObject> model) {
        if (model) TakePicture(*model, dynamic_cast<const IWeaponPreset&>(*equipable), skinId);
      }));
}

void PanelDeathScreen::TakePicture(SceneObject& weapon, const IWeaponPreset& preset, const std::string& skinId) {
  TryPaintWeaponGameObject(preset.SkinContainer(), weapon, skinId);
  const auto studio = FindController<IRenderToTextureManager>();
  studio->RenderImmediateTo(m_killerWeaponImage->texture, weapon,
                            {.offset = preset.RenderingOffsets().deathScreenOffset, .destroyObject = true});
  m_killerWeaponImage->Object().SetActive(true);
}

// --- The way back into the battle

Routine PanelDeathScreen::CountDown(int seconds, int secondsToRespawnByItself) {
  const double start = Clock::Now(), free = start + seconds, end = free + secondsToRespawnByItself;
  for (; Clock::Now() < free; co_await nextFrame()) {
    m_respawnButton->SetSecondsLeft(seconds - ToInt(Clock::Now() - start));
  }
  m_respawnButton->SetInteractable(true);
  // A menu that lies over the button also keeps the key from it.
  const auto isKeyPressed = [this] {
    return Input::Current().WentDown(KeyCode{' '}) && CanTap(m_respawnButton->Object());
  };
  for (; Clock::Now() < end && !isKeyPressed(); co_await nextFrame()) {
    m_respawnButton->SetAutoRespawnProgress(static_cast<float>((Clock::Now() - free) / secondsToRespawnByItself));
  }
  OnRespawnButtonClicked();
}

void PanelDeathScreen::OnRespawnButtonClicked() {
  if (!m_respawnButton->Interactable()) return;
  if (m_localPlayer) m_localPlayer->TryRespawnLocalPlayer();
  m_respawnButton->ResetView();
  m_respawnButton->SetInteractable(false);
  Close();
}

// --- The other buttons

void PanelDeathScreen::OnScorePressed() {
  if (m_tableScreen) return m_tableScreen->Close();
  m_tableScreen = GuiManager().TryGetOrCreate<TableScoreController>(DisplayMode::Dialog);
  if (!m_tableScreen) return;
  m_tableScreen->SetKiller(m_killer);
  const Ref<SceneObject> home = m_scoreButton->Object().Parent();
  const Vec2 place = m_scoreButton->AnchoredPosition();
  m_scoreButton->Object().SetParent(m_tableScreen->ButtonParent()->Object(), Keep::LocalPose);
  m_scoreButton->SetAnchoredPosition({0, 0});
  m_tableScreen->OnClose += By(this, [this, home, place] {
    m_scoreButton->Object().SetParent(home, Keep::LocalPose);
    m_scoreButton->SetAnchoredPosition(place);
    m_tableScreen = nullptr;
  });
}

void PanelDeathScreen::OnPausePressed() {
  Input::Current().cursorFenced = false;  // whoever opens the menu may also go to another window
  GuiManager().Show("PauseScreen");
}

bool PanelDeathScreen::OnAndroidBackButton() {
  OnPausePressed();
  return true;
}

static const Registered<PanelDeathScreen> registered;

}  // namespace game
