#include "game/arsenal/InventoryStartScreen.h"

#include "engine/ui/Graphic.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/WeaponArsenalScreen.h"
#include "game/arsenal/WeaponSelectionScreen.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/settings/SettingsModel.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/screens/character/CharacterEditorScreen.h"
#include "game/startup/content/IResourceManager.h"

namespace game {
namespace {

IPlayerEquipment& Equipment() { return *TheGame::ioc().getClass<IPlayerEquipment>(); }

}  // namespace

std::string InventoryStartScreen::ScreenName() const { return Locale::TryGet(m_screenName); }

void InventoryStartScreen::SetCameraController(InventoryCameraController& camera) {
  m_viewNavigator->cameraController = camera;
}

void InventoryStartScreen::OnStart() {
  GuiController::OnStart();
  ShowAbility();
  m_weaponSlots->onSlotPressed += {this, [this](int slot) {
                                     if (SettingsModel::Instance().ShowNewArsenal) {
                                       GuiManager().Show<WeaponArsenalScreen>()->Init(slot);
                                     } else {
                                       GuiManager().Show<WeaponSelectionScreen>()->Init(slot);
                                     }
                                   }};
  Equipment().WeaponUpdated += {this, [this](int) { LetSwap(); }};
  Equipment().AbilityUpdated += {this, &InventoryStartScreen::ShowAbility};
  ControllersManager::Instance().Broadcaster().AddListener(BroadcasterEventCodes::PlayerUpdatedByServer,
                                                           {this, [this](EventParams) {
                                                              m_weaponSlots->UpdateSlots();
                                                              LetSwap();
                                                            }});
}

void InventoryStartScreen::ShowAbility() {
  const Ref<ActiveAbility> ability =
      TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByPresetId(Equipment().Ability().ServerData);
  if (!ability) return;
  m_abilityCardImage->sprite =
      TheGame::ioc().getClass<IResourceManager>()->GetResource<Sprite>(ability->CardSpriteName());
}

void InventoryStartScreen::LetSwap() { m_switchHandsButton->interactable = true; }

void InventoryStartScreen::OnSwapWeaponButtonPressed() {
  m_switchHandsButton->interactable = false;
  Equipment().TrySwapWeapons({this, [this](bool isSwapped) {
                                if (!isSwapped) LetSwap();
                              }});
}

void InventoryStartScreen::OnCharacterEditorButtonPressed() {
  GuiManager().Show<CharacterEditorScreen>()->Init(*m_viewNavigator->cameraController);
}

void InventoryStartScreen::OnOpened() {
  GuiController::OnOpened();
  m_fireObject->SetActive(true);
}

void InventoryStartScreen::AnimateClose(Action done) {
  m_fireObject->SetActive(false);
  GuiController::AnimateClose(std::move(done));
}

static const Registered<InventoryStartScreen> registered;

}  // namespace game
