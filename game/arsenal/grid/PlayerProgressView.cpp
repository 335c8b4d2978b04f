#include "game/arsenal/grid/PlayerProgressView.h"

#include <algorithm>

#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

int BoughtWeapons(int tier) {
  return static_cast<int>(std::ranges::count_if(Upgrades().WeaponProgress(), [tier](const auto& entry) {
    return entry->Bought() && entry->Config().tier == tier;
  }));
}

std::string_view TextForMissing(int weapons) {
  if (weapons == 1) return "ui_open_weapon";
  return weapons >= 2 && weapons <= 4 ? "ui_open_weapons_few" : "ui_open_weapons";
}

}  // namespace

void PlayerProgressView::UpdateView() {
  const PlayerDynamicInfo& now = Profile().PlayerDynamicInfo();
  const auto tier = static_cast<std::size_t>(now.Tier);
  if (tier >= 1 && tier <= m_tierSprites.size()) m_tier->sprite = m_tierSprites[tier - 1];
  m_currentHpText->text = ToText(now.Health);
  m_currentArmorText->text = ToText(now.Armor);

  const RemoteTierConfig* next = FindBy(Model().GameConfig().tiers, now.Tier + 1, &RemoteTierConfig::id);
  m_addHp->SetActive(next && next->health != now.Health);
  m_addArmor->SetActive(next && next->armor != now.Armor);
  const int missing = next ? next->req_weapon - BoughtWeapons(next->id) : 0;
  m_weaponCountText->Enable(missing > 0);
  if (!next) return;
  m_weaponCountText->text = Locale::TryGet(TextForMissing(missing), missing);
  m_addHpText->text = Format("+ {0}", next->health - now.Health);
  m_addArmorText->text = Format("+ {0}", next->armor - now.Armor);
}

static const Registered<PlayerProgressView> registered;

}  // namespace game
