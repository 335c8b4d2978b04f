#include "game/screens/LevelUpScreen.h"

#include <algorithm>

#include "engine/core/PlainText.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/arsenal/InventoryStartScreen.h"
#include "game/arsenal/WeaponArsenalScreen.h"
#include "game/arsenal/upgrade/PurchaseErrors.h"
#include "game/audio/AudioHelper.h"
#include "game/battle/EndBattleScene.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/texts/Locale.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Format.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/foundation/tools/Wording.h"
#include "game/lobby/LobbyFooter.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IWeaponUpgrades.h"
#include "game/session/IConnectionController.h"

namespace game {
namespace {

std::string ToldKey() { return "ToldLevel_" + Profile().Id(); }

}  // namespace

int ToldLevel() { return PlayerPrefsWrapper::GetInt(ToldKey(), /*otherwise=*/0); }
void KeepToldLevel() { PlayerPrefsWrapper::SetInt(ToldKey(), Profile().PlayerDynamicInfo().Level); }

void LevelUpScreen::Setup(game::DisplayMode mode) {
  GuiController::Setup(mode);
  m_screenName = Locale::TryGet("new_level_title");
  ShowPlay(false);
  AudioHelper::playGUISounds("sound_level");
  m_weaponCardExample->SetActive(false);
  m_abilityCard->SetActive(false);

  IIoC& services = TheGame::ioc();
  const auto model = services.getClass<IGameModel>();
  const std::vector<RemoteTierConfig>& tiers = model->GameConfig().tiers;
  const int level = std::clamp(model->Player().PlayerDynamicInfo().Level, 1, static_cast<int>(tiers.size()));
  const auto tier = tiers.begin() + (level - 1);
  const int told = ToldLevel(), before = told > 0 ? std::min(told, level - 1) : level - 1;
  const bool isNewDivision = before > 0 && tiers[std::size_t(before - 1)].battle_bucket != tier->battle_bucket;
  m_levelUpGroup->SetActive(!isNewDivision);
  m_divisionGroup->SetActive(isNewDivision);
  m_levelNameText->text = m_divisionNameText->text = NameOfTier(*tier);
  m_levelIcon->sprite = m_levelIconsContainer->GetLevelSprite(tier->id);
  m_divisionImage->sprite = m_levelIconsContainer->GetDivisionSprite(tier->battle_bucket);
  m_armorText->text = ToText(tier->armor);
  m_healthText->text = ToText(tier->health);

  const auto addNew = [&](const auto& thing, int opensAt) {
    if (opensAt <= before || opensAt > level) return;
    AddCard(*thing);
    m_rewardGroup->SetActive(true);
  };
  m_rewardGroup->SetActive(false);
  for (const ServerWeaponContainer* weapon : services.getClass<IBoughtWeaponStorage>()->AvaliableForPurchase())
    addNew(weapon, weapon->Tier());
  for (const Ref<ActiveAbility>& ability : services.getClass<IAbilitiesData>()->AllActiveAbilities())
    addNew(ability, ability->Level);
}

std::string LevelUpScreen::NameOfTier(const RemoteTierConfig& tier) const {
  const auto division = static_cast<std::size_t>(tier.battle_bucket - 1);
  const std::string name = division < m_divisionNames.size() ? Locale::TryGet(m_divisionNames[division]) : "";
  return Format("{0}, {1}", name, ToLower(ToRoman(std::clamp(tier.id, 0, 3999))));
}

void LevelUpScreen::AddCard(const ServerWeaponContainer& weapon) {
  const auto* picture = WeaponsPreviewContainer::Find(weapon.ResourceName());
  m_weaponPreview->Enable(picture);
  m_weaponName->Enable(picture);
  if (picture) {
    m_weaponPreview->sprite = picture->Sprite;
    m_weaponName->sprite = picture->SpriteName;
  }
  m_weaponPrice->text = ToText(weapon.Price().s);
  const Ref<WeaponProgressNode> node = Upgrades().Tree().GetTreeFrom(weapon.Id());
  m_weaponMissing->text = node ? WhatIsMissing(*node) : "";
  m_weaponMissing->Object().Parent()->SetActive(!m_weaponMissing->text.empty());
  SceneObject::Copy(*m_weaponCardExample, {.parent = m_rewardsParent}).SetActive(true);
}

void LevelUpScreen::AddCard(const ActiveAbility& ability) {
  m_abilityImage->sprite = TheGame::ioc().getClass<IResourceManager>()->GetResource<Sprite>(ability.CardSpriteName());
  m_abilityName->text = Locale::TryGet(ability.displayName);
  SceneObject::Copy(*m_abilityCard, {.parent = m_rewardsParent}).SetActive(true);
}

// Opens the arsenal in front of InventoryStartScreen: the way back leads through that one to the lobby.
void LevelUpScreen::OnArsenalPressed() {
  m_leadsOn = true;
  Close();
  FindController<IInventoryPlayerView>()->Init<InventoryStartScreen>(/*openRewardPopup=*/EndBattleScene::Unload());
  GuiManager().Show<WeaponArsenalScreen>()->Init();
}

void LevelUpScreen::ShowPlay(bool isShown) {
  if (const auto footer = GuiManager().TryGet<LobbyFooter>()) footer->SetActiveRightGroup(isShown);
}

void LevelUpScreen::Close() {
  GuiController::Close();
  ShowPlay(true);
  if (!m_leadsOn) ReturnToLobby();
}

static const Registered<LevelUpScreen> registered;

}  // namespace game
