#include <algorithm>
#include <unordered_set>

#include "game/foundation/log/CinderLog.h"
#include "game/meta/weapons/WeaponProgress.h"

namespace game {
namespace {

// A node is copied below each of its parents, so the tree may grow much larger than the graph.
constexpr std::size_t MostNodes = 5'000;

bool IsAbove(int id, Ref<WeaponProgressNode> node) {
  while (node && node->WeaponProgressData().Id() != id) node = node->ParentNode();
  return static_cast<bool>(node);
}

// Finds a weapon below a node, depth first.
WeaponProgressNode* FindWeapon(const WeaponProgressNode& node, int weaponId) {
  for (WeaponProgressNode* weapon : node.ChildWeapons()) {
    if (weapon->WeaponProgressData().WeaponId() == weaponId) return weapon;
    if (WeaponProgressNode* behind = FindWeapon(*weapon, weaponId)) return behind;
  }
  return nullptr;
}

}  // namespace

WeaponProgressTree::WeaponProgressTree(const Entries& entries) {
  const auto root = std::ranges::find(entries, 0, [](const Ref<WeaponProgress>& entry) { return entry->Id(); });
  if (root == entries.end()) return;
  Grow(Add(**root, nullptr), nullptr, entries);
  if (m_nodes.size() >= MostNodes) CinderLog::LogError("The weapons' graph is too large and was cut");

  std::unordered_set<int> known;
  for (WeaponProgressNode* node : m_nodes.front()->RecurciveChildNodes()) {
    const WeaponProgress& data = node->WeaponProgressData();
    if (!known.insert(data.Id()).second) continue;
    m_allNodes.push_back(node);
    if (data.CanOpenNewWeapon()) m_weaponNodes.push_back(node);
  }
}

WeaponProgressNode& WeaponProgressTree::Add(WeaponProgress& data, Ref<WeaponProgressNode> parent) {
  return *m_nodes.emplace_back(std::make_unique<WeaponProgressNode>(data, parent));
}

// Adds all that stands below `node`. `branch`: the nearest weapon above `node`, else the root.
void WeaponProgressTree::Grow(WeaponProgressNode& node, WeaponProgressNode* branch, const Entries& entries) {
  const WeaponProgress& data = node.m_data;
  if (data.CanOpenNewWeapon() || data.IsFirst()) branch = &node;
  for (const Ref<WeaponProgress>& entry : entries) {
    if (!entry->IsChildOf(data) || entry->IsFirst() || m_nodes.size() >= MostNodes) continue;
    if (IsAbove(entry->Id(), node)) {
      CinderLog::LogError("Node {0} of the weapons' graph stands below itself", entry->Id());
      continue;
    }
    WeaponProgressNode& child = Add(*entry, node);
    Grow(child, branch, entries);
    if (branch && entry->CanOpenNewWeapon()) branch->m_childWeapons.push_back(&child);
    node.m_childNodes.push_back(&child);
    node.m_recurciveChildNodes.push_back(&child);
    std::ranges::copy(child.m_recurciveChildNodes, std::back_inserter(node.m_recurciveChildNodes));
  }
}

Ref<WeaponProgressNode> WeaponProgressTree::GetTreeFrom(int weaponId) {
  if (m_nodes.empty()) return nullptr;
  if (weaponId == 0) return *m_nodes.front();
  WeaponProgressNode* weapon = FindWeapon(*m_nodes.front(), weaponId);
  if (!weapon) return nullptr;
  weapon->m_root = weapon;
  for (WeaponProgressNode* node : weapon->m_recurciveChildNodes) node->m_root = weapon;
  return weapon;
}

}  // namespace game
