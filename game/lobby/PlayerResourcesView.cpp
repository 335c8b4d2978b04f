#include "game/lobby/PlayerResourcesView.h"

#include "engine/ui/Text.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/widgets/effects/Animations.h"
#include "game/gui/widgets/tooltips/ButtonHelpTooltip.h"
#include "game/meta/IGameModel.h"

namespace game {

void PlayerResourcesView::Init() {
  EnableUpdate(true);
  SetResources(Profile().Resources());
  const std::pair<Ref<Image>, Ref<Sprite>> icons[] = {{m_iconExp, m_iconContainer->globalExpIcon},
                                                      {m_iconSoft, m_iconContainer->softCurrency},
                                                      {m_iconHard, m_iconContainer->hardCurrency}};
  for (const auto& [image, icon] : icons) {
    if (image) image->sprite = icon;
  }
  for (const auto& help : Object().FindAllInChildren<ButtonHelpTooltip>()) {
    help->OnTooltipHide += {help.Get(), [help](HelpTooltip&, bool) { help->Hide(); }};
  }
}

void PlayerResourcesView::EnableUpdate(bool enabled) {
  if (m_updateEnabled == enabled) return;
  m_updateEnabled = enabled;
  const Delegate<const PlayerResources&> update{this, &PlayerResourcesView::SetResources};
  if (enabled) {
    Profile().OnPlayerResoucesChanged += update;
  } else {
    Profile().OnPlayerResoucesChanged -= update;
  }
}

void PlayerResourcesView::SetResources(const PlayerResources& resources) {
  m_currentResources = resources;
  if (m_labelExp) m_labelExp->text = ToText(resources.Exp);
  if (m_labelSoft) m_labelSoft->text = ToText(resources.Soft);
  if (m_labelHard) m_labelHard->text = ToText(resources.Hard);
}

void PlayerResourcesView::ModifyResources(const PlayerResources& delta) { SetResources(m_currentResources + delta); }

void PlayerResourcesView::FlyCoinsIn(Vec3 from) {
  if (m_flyingCoin && m_iconSoft) StartRoutine(FlyIn(from));
}

Routine PlayerResourcesView::FlyIn(Vec3 from) {
  constexpr int Coins = 6;
  constexpr float SecondsApart = 0.06f;
  for (int i = 0; i < Coins; ++i) {
    SceneObject& coin = SceneObject::Copy(m_flyingCoin->Object(), {.parent = m_flyingCoin->Object().Parent()});
    coin.SetActive(true);
    coin.Find<FlyingIcon>()->Fly(m_iconSoft->sprite, from, m_iconSoft->Object().Position());
    co_await seconds(SecondsApart);
  }
}

static const Registered<PlayerResourcesView> registered;

}  // namespace game
