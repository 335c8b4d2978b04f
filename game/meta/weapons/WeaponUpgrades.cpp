#include <algorithm>

#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

// Collects the opened upgrades below `node`. On each branch a closed upgrade or another weapon ends the search.
void CollectOpenedUpgrades(const WeaponProgressNode& node, std::vector<int>& ids) {
  for (const WeaponProgressNode* child : node.ChildNodes()) {
    const WeaponProgress& upgrade = child->WeaponProgressData();
    if (!upgrade.Opened() || upgrade.UpgradeId() == 0) continue;
    ids.push_back(upgrade.UpgradeId());
    CollectOpenedUpgrades(*child, ids);
  }
}

class WeaponUpgrades final : public Tracked, public IWeaponUpgrades {
 public:
  // The nodes take their prices from IWeaponServerConfigs. It is asked for here so that it is made before this service,
  // and therefore hears of a new configuration first.
  WeaponUpgrades(Ref<IGameModel> gameModel, Ref<IWeaponServerConfigs>)
      : m_config(gameModel->GameConfig()), m_player(gameModel->Player()) {
    Broadcaster::On<WeaponPurchaseSuccess>() += {this, &WeaponUpgrades::OnWeaponBought};
    Broadcaster::On<WeaponUpgadePurchaseSuccess>() += {this, &WeaponUpgrades::OnUpgradeBought};
    Broadcaster::On<RemoteGameConfig>() += {this, &WeaponUpgrades::Build};
    m_player.Restored += {this, &WeaponUpgrades::OnPlayerRestored};
    Build();
  }

  const std::vector<Ref<game::WeaponProgress>>& WeaponProgress() const override { return m_progress; }
  const std::vector<game::WeaponStats>& WeaponStats() const override { return m_weaponStats; }
  const std::vector<game::UpgradeStats>& UpgradeStats() const override { return m_upgradeStats; }
  WeaponProgressTree& Tree() override { return *m_tree; }

  int FindProgressIdByWeaponId(int weaponId) const override {
    const game::WeaponProgress* node = Find(weaponId, &game::WeaponProgress::WeaponId);
    return node ? node->Id() : -1;
  }
  std::vector<Ref<game::WeaponProgress>> FindFirstParentWeaponNodes(int progressId) const override;
  bool IsUpgradeAwaliableByParent(int progressId) const override;

 private:
  game::WeaponProgress* Find(int id, int (game::WeaponProgress::*member)() const = &game::WeaponProgress::Id) const {
    const auto* found = FindBy(m_nodes, id, [&](const auto& node) { return ((*node).*member)(); });
    return found ? found->get() : nullptr;
  }

  void Build();
  game::WeaponStats ToStats(const RemoteWeaponConfig& weapon);
  RemoteWeaponUpgradeConfig FindUpgrade(int id) const;

  void OnWeaponBought(const WeaponPurchaseSuccess& purchase) {
    RefreshOnceKnown(FindProgressIdByWeaponId(purchase.id));
  }
  void OnUpgradeBought(const WeaponUpgadePurchaseSuccess& purchase) { RefreshOnceKnown(purchase.node); }
  void RefreshOnceKnown(int progressId);
  void OnPlayerRestored();
  void Refresh(int progressId);

  const RemoteGameConfig& m_config;
  PlayerState& m_player;
  std::vector<std::unique_ptr<game::WeaponProgress>> m_nodes;
  std::vector<Ref<game::WeaponProgress>> m_progress;  // the same nodes, for WeaponProgress()
  std::optional<WeaponProgressTree> m_tree;
  std::vector<game::WeaponStats> m_weaponStats;
  std::vector<game::UpgradeStats> m_upgradeStats;
  std::string m_playerId;     // whose progress this is
  std::vector<int> m_bought;  // nodes bought since the last profile came
};

void WeaponUpgrades::Build() {
  m_playerId = m_player.Id();
  m_bought.clear();
  m_nodes.clear(), m_progress.clear(), m_weaponStats.clear(), m_upgradeStats.clear();
  for (const RemoteWeaponProgressConfig& entry : m_config.weaponProgress) {
    m_progress.emplace_back(*m_nodes.emplace_back(std::make_unique<game::WeaponProgress>(entry)));
  }
  m_tree.emplace(m_progress);
  for (const RemoteWeaponConfig& weapon : m_config.weapons) m_weaponStats.push_back(ToStats(weapon));
  for (const RemoteWeaponUpgradeConfig& upgrade : m_config.weaponUpgrade) {
    m_upgradeStats.push_back({{upgrade.BaseValues()}, upgrade.id});
  }
  Updated.Raise();
}

WeaponStats WeaponUpgrades::ToStats(const RemoteWeaponConfig& weapon) {
  const BaseStats plain{weapon.BaseValues()};
  game::WeaponStats stats{plain, weapon.id, plain, {}};
  std::vector<int> upgrades;
  if (const auto node = m_tree->GetTreeFrom(weapon.id)) CollectOpenedUpgrades(*node, upgrades);
  for (const int id : upgrades) {
    const RemoteWeaponUpgradeConfig& upgrade = stats.CurrentUpgrades.emplace_back(FindUpgrade(id));
    stats.values = (stats + BaseStats{upgrade.BaseValues()}).values;
  }
  return stats;
}

RemoteWeaponUpgradeConfig WeaponUpgrades::FindUpgrade(int id) const {
  const auto* found = FindBy(m_config.weaponUpgrade, id, &RemoteWeaponUpgradeConfig::id);
  return found ? *found : RemoteWeaponUpgradeConfig{.id = id};
}

void WeaponUpgrades::RefreshOnceKnown(int progressId) {
  if (!Find(progressId)) return;
  if (m_player.Progress().HasProgressWithId(progressId)) return Refresh(progressId);
  m_bought.push_back(progressId);
}

void WeaponUpgrades::OnPlayerRestored() {
  if (m_playerId != m_player.Id()) return Build();
  for (const int id : std::exchange(m_bought, {})) Refresh(id);
}

void WeaponUpgrades::Refresh(int progressId) {
  if (game::WeaponProgress* node = Find(progressId)) {
    node->ApplyConfig(RemoteWeaponProgressConfig(node->Config()));
    const RemoteWeaponConfig* weapon = FindBy(m_config.weapons, node->WeaponOwner(), &RemoteWeaponConfig::id);
    game::WeaponStats* stats = FindBy(m_weaponStats, node->WeaponOwner(), &WeaponStats::Id);
    if (weapon && stats) *stats = ToStats(*weapon);
  }
  Updated.Raise();
}

std::vector<Ref<WeaponProgress>> WeaponUpgrades::FindFirstParentWeaponNodes(int progressId) const {
  std::vector<Ref<game::WeaponProgress>> weapons;
  const game::WeaponProgress* node = Find(progressId);
  if (!node) return weapons;
  for (const int id : node->Config().start_a) {
    const game::WeaponProgress* parent = Find(id);
    if (!parent || parent->WeaponOwner() <= 0) continue;
    const Ref<game::WeaponProgress> weapon = Find(parent->WeaponOwner(), &game::WeaponProgress::WeaponId);
    if (weapon && std::ranges::count(weapons, weapon) == 0) weapons.push_back(weapon);
  }
  return weapons;
}

bool WeaponUpgrades::IsUpgradeAwaliableByParent(int progressId) const {
  const game::WeaponProgress* node = Find(progressId);
  if (!node || node->Finished()) return node != nullptr;
  std::vector<const game::WeaponProgress*> parents;
  for (const int id : node->Config().start_a) parents.push_back(Find(id));
  std::erase(parents, nullptr);
  return parents.empty() || std::ranges::any_of(parents, &game::WeaponProgress::Finished);
}

}  // namespace

void WeaponUpgradesInit(IIoC& services) {
  services.Register<IWeaponUpgrades, WeaponUpgrades, IGameModel, IWeaponServerConfigs>();
}

}  // namespace game
