#include "game/screens/abilities/AbilitySelectionDialog.h"

#include <utility>

#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/gui/Canvases.h"
#include "game/gui/buttons/SpecialButton.h"
#include "game/gui/widgets/scrolling/CustomHorizontalScroller.h"
#include "game/lobby/preview/InventoryPlayerView.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/screens/abilities/AbilityCardCarousel.h"

namespace game {
namespace {

// The carousel stands far below everything, where only its own camera sees it.
Ref<AbilityCardCarousel> MakeCarousel(const SceneObject& prefab) {
  const Ref<InventoryPlayerView> preview = FindController<InventoryPlayerView>();
  return SceneObject::Copy(prefab, {.parent = preview ? Ref(preview->Object()) : nullptr,
                                    .position = Vec3(0, -200, 0),
                                    .rotation = Quat(1, 0, 0, 0)})
      .Find<AbilityCardCarousel>();
}

}  // namespace

void AbilitySelectionDialog::Init(Ref<ActiveAbility> selectedAbility, bool showCarousel) {
  m_carousel = AbilityCardCarousel::Instance();
  if (!m_carousel) m_carousel = MakeCarousel(*m_carouselPrefab);
  m_carousel->Init(m_renderTextureTransform, m_scrollRect, selectedAbility);
  m_carousel->SelectedCardChanged += {this, &AbilitySelectionDialog::OnSelectedCardChanged};
  OnSelectedCardChanged(selectedAbility);
  if (!showCarousel) return;
  m_carousel->Show();
  StartRoutine(WaitForCards());
}

Routine AbilitySelectionDialog::WaitForCards() {
  const auto block = StaticCanvas::Instance()->BlockInput();
  co_await until([this] { return !m_carousel || m_carousel->IsShowing(); });
}

void AbilitySelectionDialog::UpdateView(Ref<ActiveAbility> ability) { m_carousel->SetSelectedCard(ability); }

void AbilitySelectionDialog::OnSelectedCardChanged(Ref<ActiveAbility> ability) {
  m_selectedAbility = ability;
  const bool isClosed = ability && ability->IsClosed(Profile().PlayerDynamicInfo().Level);
  const bool isEquipped = ability == m_carousel->CurrentCard();
  m_applyButton->Object().SetActive(ability && !isClosed && !ability->IsUnavailable && !isEquipped);
  m_whyNot->text = isEquipped ? Locale::TryGet("ui_equipped")
                   : isClosed ? Locale::TryGet("buy_from_level", ability->Level)
                              : "";
}

void AbilitySelectionDialog::OnApplyButtonPressed() {
  if (m_isLeaving) return;
  m_carousel->ApplyCurrentCard();
  m_applyButton->Object().SetActive(false);
  Equipment().TryEquipAbility(m_carousel->CurrentCard()->presetId);
  Close();
}

void AbilitySelectionDialog::Close() {
  if (std::exchange(m_isLeaving, true)) return;
  StartRoutine(CloseAfterCards());
}

Routine AbilitySelectionDialog::CloseAfterCards() {
  if (m_carousel && m_carousel->IsOpened()) {
    const auto block = StaticCanvas::Instance()->BlockInput();
    m_carousel->Hide();
    co_await until([this] { return !m_carousel || !m_carousel->IsOpened(); });
  }
  if (m_carousel) m_selectedAbility = m_carousel->CurrentCard();
  CloseImmediate();
}

void AbilitySelectionDialog::Dispose() {
  Leave();
  GuiController::Dispose();
}

void AbilitySelectionDialog::Leave() {
  m_isLeaving = false;
  if (!m_carousel) return;
  m_carousel->SelectedCardChanged -= {this, &AbilitySelectionDialog::OnSelectedCardChanged};
  if (m_carousel->IsOpened()) m_carousel->HideAtOnce();
  m_selectedAbility = m_carousel->CurrentCard();
  m_carousel = nullptr;
}

static const Registered<AbilitySelectionDialog> registered;

}  // namespace game
