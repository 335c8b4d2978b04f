#include "game/arsenal/WeaponArsenalScreen.h"

#include <algorithm>

#include "engine/ui/Layout.h"
#include "engine/ui/UiRect.h"
#include "game/arsenal/grid/LevelView.h"
#include "game/arsenal/grid/PlayerProgressView.h"
#include "game/arsenal/grid/WeaponGridBuilder.h"
#include "game/arsenal/stage/WeaponView.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/gui/widgets/scrolling/ScrollSwipeControl.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

int Level() { return Profile().PlayerDynamicInfo().Level; }
int Experience() { return Profile().Resources().Exp; }

}  // namespace

void WeaponArsenalScreen::Init(int slotIndex) {
  m_slotIndex = slotIndex;
  Build();
  Upgrades().Updated += {this, &WeaponArsenalScreen::UpdateScreenView};
  Broadcaster::On<PlayerUpdatedByServer>() += {this, &WeaponArsenalScreen::UpdateScreenView};
}

void WeaponArsenalScreen::Build() {
  const auto& weapons = Equipment().MainWeapons();
  const auto shown = static_cast<std::size_t>(std::max(m_slotIndex, 0));
  m_gridBuilder->BuildGrid({.editingSlot = m_slotIndex,
                            .defaultWeaponId = weapons.at(shown).ServerData.Id(),
                            .playerLevel = Level(),
                            .pressed = {this, &WeaponArsenalScreen::OnNodePressed}});
  BuildLevelLine();
  m_playerProgressView->UpdateView();
  ScrollToDefaultWeapon();
}

// A level's bar shows the way to that level, and so ends where the level's column begins.
void WeaponArsenalScreen::BuildLevelLine() {
  const auto& tiers = Model().GameConfig().tiers;
  const std::vector<float> edges = m_gridBuilder->ColumnEdges();
  std::vector<ArsenalLevelModel> levels;
  float from = static_cast<float>(m_arsenalLeveLineViewLeftPaddidng);
  for (std::size_t i = 0; i < std::min(edges.size(), tiers.size()); ++i) {
    levels.push_back({.MinExp = i == 0 ? 0 : tiers[i - 1].exp,
                      .MaxExp = tiers[i].exp,
                      .Level = tiers[i].id,
                      .Position = edges[i] - from});
    from = edges[i];
  }
  m_arsenalLeveLineView->Init(levels, m_arsenalLeveLineViewLeftPaddidng, Experience());
}

void WeaponArsenalScreen::ScrollToDefaultWeapon() {
  const Ref<UpgradeElement> weapon = m_gridBuilder->FirstFocusedNode();
  if (!weapon) return;
  const UiRect &content = *RectOf(m_gridBuilder->Object()), &view = *RectOf(m_arsenalScroll->Object());
  const float x = content.Object().ToLocal(weapon->Object().Position()).x - content.Area().min.x;
  const float hidden = content.Size().x - view.Size().x;
  const float before = 1.25f * m_gridBuilder->CellSize().x + m_gridBuilder->Spacing();
  const float column = hidden > 0 ? std::clamp((x - before) / hidden, 0.0f, 1.0f) : 0;
  const int lastRow = m_gridBuilder->Rows() - 1;
  const float row = lastRow > 0 ? static_cast<float>(weapon->Row()) / static_cast<float>(lastRow) : 0;
  m_arsenalScroll->Scroll().SetPosition({column, 1 - row});
  m_arsenalScroll->SetTargetVerticalNormalizedPosition(1 - row);
}

void WeaponArsenalScreen::UpdateScreenView() {
  if (m_gridBuilder->IsOutdated()) return Build();
  m_gridBuilder->UpdateNodes(Level());
  m_arsenalLeveLineView->UpdateView(Experience());
  m_playerProgressView->UpdateView();
}

void WeaponArsenalScreen::OnNodePressed(UpgradeElement& element) {
  const int id = element.Progress().WeaponId();
  const ServerWeaponContainer* weapon = WeaponConfigs().Find(id);
  if (weapon) return FindController<WeaponView>()->ShowWeapon(*weapon, {.slotIndex = m_slotIndex});
  CinderLog::LogError("Unable to show upgrade tree for weapon with id {0}, looks like it doesnt exists", id);
}

void WeaponArsenalScreen::AnimateClose(Action done) {
  m_arsenalLeveLineView->HideAllPopups();
  GuiController::AnimateClose(std::move(done));
}

void WeaponArsenalScreen::OnHide(bool hidden) {
  GuiController::OnHide(hidden);
  m_arsenalLeveLineView->HideAllPopups();
}

static const Registered<WeaponArsenalScreen> registered;

}  // namespace game
