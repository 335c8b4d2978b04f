#include "game/meta/weapons/WeaponProgress.h"

#include <algorithm>

#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Request.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

CS_ProgressBuyModel ToOrder(const RemoteWeaponProgressConfig& node) {
  return {.i = node.id, .pi = node.start_a.empty() ? 0 : node.start_a.front()};
}

}  // namespace

void WeaponProgress::ApplyConfig(const RemoteWeaponProgressConfig& config) {
  m_config = config;
  m_isOpened = Profile().Progress().HasProgressWithId(Id());
  m_isBought = Profile().WeaponList().HasWeaponWithId(WeaponId());
  const ServerWeaponContainer* weapon = CanOpenNewWeapon() ? WeaponConfigs().Find(WeaponId()) : nullptr;
  m_price = weapon ? weapon->Price() : config.price;
}

bool WeaponProgress::AvaliableByParent() const { return Upgrades().IsUpgradeAwaliableByParent(Id()); }

bool WeaponProgress::AvaliableForPurchase() const {
  if (!AvaliableByParent()) return false;
  return !CanOpenNewWeapon() || TheGame::ioc().getClass<IBoughtWeaponStorage>()->CanPurchaseByLevel(WeaponId());
}

bool WeaponProgress::CanBePurchased() const {
  return AvaliableForPurchase() && Profile().Resources().CheckSoft(m_price.s) == 0;
}

bool WeaponProgress::IsChildOf(const WeaponProgress& node) const {
  return std::ranges::count(m_config.start_a, node.Id()) > 0;
}

void WeaponProgress::TryRecieveUpgrade() const {
  ClientServerController::Request().Player_WeaponUpgrade(ToOrder(m_config));
}
void WeaponProgress::TryBuyWeapon() const {
  if (CanOpenNewWeapon()) ClientServerController::Request().Player_ProgressWeaponBuy(ToOrder(m_config));
}

void WeaponProgressNode::Log() const {
  const RemoteWeaponProgressConfig& config = m_data.Config();
  CinderLog::LogWarning(
      "id: {0}, weapon: {1}, root: {8}, child count: {2}, opened: {3}, tier: {4}, position: [{5}, {6}], open: {7}",
      config.id, config.weapon_owner, m_childNodes.size(), m_data.Opened(), config.tier, config.position,
      config.position_y, config.weapon_id, m_root ? m_root->m_data.Id() : 0);
}

bool WeaponProgressNode::HasAvaliableNestedUpgrades() const {
  return std::ranges::any_of(m_recurciveChildNodes, [this](const WeaponProgressNode* node) {
    const WeaponProgress& upgrade = node->m_data;
    return !upgrade.CanOpenNewWeapon() && !upgrade.Opened() && upgrade.WeaponOwner() == m_data.WeaponOwner() &&
           upgrade.CanBePurchased();
  });
}

Ref<WeaponProgressNode> WeaponProgressNode::FirstMissing() const {
  if (m_data.AvaliableByParent()) return nullptr;
  Ref<WeaponProgressNode> missing = m_parent;
  while (missing && !missing->m_data.AvaliableByParent()) missing = missing->m_parent;
  return missing;
}

int WeaponProgressNode::Step() const { return m_data.CanOpenNewWeapon() || !m_parent ? 0 : m_parent->Step() + 1; }

}  // namespace game
