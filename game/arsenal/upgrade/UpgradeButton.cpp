#include "game/arsenal/upgrade/UpgradeButton.h"

#include <algorithm>

#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/WeaponProgress.h"

namespace game {

void UpgradeButton::OnCreate() {
  m_button->clicked += {this, [this] { m_pressed(); }};
}

void UpgradeButton::UpdateButton(NodeState nodeState, WeaponProgressNode& node, Delegate<> pressed) {
  const bool isWeapon = node.WeaponProgressData().CanOpenNewWeapon();
  ShowText(nodeState, isWeapon ? WeaponBlockState::Weapon : WeaponBlockState::Upgrade);
  const bool isBoughtUpgrade = nodeState == NodeState::Opened && !isWeapon;
  const bool hasWords = isWeapon || isBoughtUpgrade;  // else the button shows an arrow
  m_targetGraphics->overrideSprite = hasWords ? nullptr : m_upgradeButtonSprite;
  m_text->Object().SetActive(hasWords);
  m_missingText->Object().SetActive(false);

  const bool hasPrice = nodeState == NodeState::CantBeOpened || nodeState == NodeState::CanBeOpened ||
                        (nodeState == NodeState::Opened && isWeapon);
  m_priceLayout->Object().SetActive(hasPrice);
  ShowPrice(node);
  m_button->interactable = nodeState != NodeState::Main && nodeState != NodeState::Equipped && !isBoughtUpgrade;
  ShowGrey(!m_button->interactable);
  m_pressed = std::move(pressed);
}

void UpgradeButton::ShowMissing(std::string what, Delegate<> pressed) {
  m_missingText->text = std::move(what);
  m_missingText->Object().SetActive(true);
  m_text->Object().SetActive(false);
  m_priceLayout->Object().SetActive(false);
  m_targetGraphics->overrideSprite = nullptr;
  m_button->interactable = true;
  ShowGrey(true);
  m_pressed = std::move(pressed);
}

void UpgradeButton::ShowText(NodeState nodeState, WeaponBlockState state) {
  const TextByType* texts = FindBy(m_textByType, state, &TextByType::state);
  const auto* text = texts ? FindBy(texts->textByNodeState, nodeState, &TextByNodeState::NodeState) : nullptr;
  if (text) m_text->text = ToUpper(Locale::TryGet(text->Text));
}

// Shows the price in soft currency: today weapons and upgrades cost nothing else.
void UpgradeButton::ShowPrice(const WeaponProgressNode& node) {
  const int price = node.WeaponProgressData().Price().s;
  const bool isAffordable = Profile().Resources().CheckSoft(price) == 0;
  m_firstPriceIcon->sprite = m_currencyIconContainer->softCurrency;
  m_firstPriceText->text = ToText(price);
  m_firstPriceText->color = isAffordable ? m_defaultPriceColor : m_lockedPriceColor;
  m_firstPriceLayout->Object().SetActive(price > 0);
  m_secondPriceLayout->Object().SetActive(false);
}

void UpgradeButton::ShowGrey(bool grey) {
  for (const Ref<UiEffect>& effect : m_grayscaleEffects) effect->Enable(grey);
}

static const Registered<UpgradeButton> registered;

}  // namespace game
