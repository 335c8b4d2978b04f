#include "game/arsenal/InventoryStartScreen.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/WeaponArsenalScreen.h"
#include "game/arsenal/WeaponSelectionScreen.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/settings/SettingsModel.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/Canvases.h"
#include "game/input/cameras/InventoryCameraController.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"
#include "game/meta/server/ServerError.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/screens/abilities/AbilitySelectionDialog.h"
#include "game/screens/character/CharacterEditorScreen.h"

namespace game {
namespace {

Ref<ActiveAbility> EquippedAbility() {
  return TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByPresetId(Equipment().Ability().ServerData);
}

float PixelsPerUnit(const UiRect& rect) {
  const auto corners = rect.WorldCorners();
  return (corners[2].x - corners[0].x) / rect.Size().x;
}

}  // namespace

void InventoryStartScreen::SetCameraController(InventoryCameraController& camera) {
  m_viewNavigator->cameraController = camera;
}

void InventoryStartScreen::OnStart() {
  GuiManager().Close<LobbyScreen>();  // the lobby's screen would lie over this one
  ShowAbility(EquippedAbility());
  m_defaultCardSize = m_cardsTextureTransform->Size();
  m_weaponSlots->onSlotPressed += {this, &InventoryStartScreen::OnSlotPressed};
  Equipment().WeaponUpdated += {this, [this](int) { LetSwap(); }};
  Broadcaster::On<CS_ServerError>() += {this, &InventoryStartScreen::LetSwap};
  Equipment().AbilityUpdated += {this, [this] { ShowAbility(EquippedAbility()); }};
  Broadcaster::On<PlayerUpdatedByServer>() += By(this, [this] {
    m_weaponSlots->UpdateSlots();
    LetSwap();
  });
}

// This screen folds away before the screen with the weapons opens. Until then nothing else can be pressed.
void InventoryStartScreen::OnSlotPressed(int slot) {
  AnimateClose([this, slot, block = StaticCanvas::Instance()->BlockInput()] {
    if (SettingsModel::Instance().ShowNewArsenal) {
      GuiManager().Show<WeaponArsenalScreen>()->Init(slot);
    } else {
      GuiManager().Show<WeaponSelectionScreen>()->Init(slot);
    }
  });
}

void InventoryStartScreen::ShowAbility(Ref<ActiveAbility> ability) {
  if (!ability) return;
  m_abilityCardImage->sprite =
      TheGame::ioc().getClass<IResourceManager>()->GetResource<Sprite>(ability->CardSpriteName());
  m_abilityName->text = Locale::TryGet(ability->displayName);
}

void InventoryStartScreen::LetSwap() { m_switchHandsButton->interactable = true; }

void InventoryStartScreen::OnSwapWeaponButtonPressed() {
  m_switchHandsButton->interactable = false;
  Equipment().TrySwapWeapons(By(this, [this](bool isSwapped) {
    if (!isSwapped) LetSwap();
  }));
}

void InventoryStartScreen::OnCharacterEditorButtonPressed() {
  GuiManager().Show<CharacterEditorScreen>()->Init(*m_viewNavigator->cameraController);
}

void InventoryStartScreen::OnAbilityCardPressed(bool instant) {
  m_cardsButton->interactable = false;
  if (instant) return ShowAbilityDialog();
  const Vec2 way = Vec2(Device::Current().screenWidth, Device::Current().screenHeight) / 2.0f -
                   Vec2(m_cardsTextureTransform->Object().Position());
  const Vec2 middle = m_cardsTextureTransform->AnchoredPosition() + way / PixelsPerUnit(*m_cardsTextureTransform);
  // Nothing else may open while the card is on its way.
  m_opening = StartRoutine(MoveCard({middle, m_targetCardTextureSize},
                                    [this, block = StaticCanvas::Instance()->BlockInput()] { ShowAbilityDialog(); }));
}

void InventoryStartScreen::ShowAbilityDialog() {
  const auto dialog = GuiManager().Show<AbilitySelectionDialog>();
  dialog->Init(EquippedAbility(), /*showCarousel=*/true);
  dialog->OnClose += By(this, [this, dialog] {
    ShowAbility(dialog->SelectedAbility());  // without waiting for the server's answer
    m_cardsButton->interactable = true;
    StartRoutine(MoveCard({m_cardsBgTransform->AnchoredPosition(), m_defaultCardSize}, {}));
  });
}

Routine InventoryStartScreen::MoveCard(CardPlace target, Action done) {
  const Vec2 from = m_cardsTextureTransform->AnchoredPosition(), size = m_cardsTextureTransform->Size();
  for (float part = 0; part < 1;) {
    co_await nextFrame();
    part = std::min(part + Clock::FrameTime() / m_cardMovingDuration, 1.0f);
    m_cardsTextureTransform->SetAnchoredPosition(glm::mix(from, target.position, part));
    m_cardsTextureTransform->SetSize(glm::mix(size, target.size, part));
  }
  if (done) done();
}

void InventoryStartScreen::OnOpened() {
  GuiController::OnOpened();
  m_fireObject->SetActive(true);
}

void InventoryStartScreen::AnimateClose(Action done) {
  m_opening.Stop();
  m_fireObject->SetActive(false);
  GuiController::AnimateClose(std::move(done));
}

static const Registered<InventoryStartScreen> registered;

}  // namespace game
