#include "game/bots/BotPath.h"

#include <algorithm>

#include "engine/core/Random.h"

namespace game {
namespace {

bool IsSound(const BotPath& path) {
  const int count = static_cast<int>(path.branches.size());
  for (int id = 0; id < count; ++id) {
    const Branch& branch = path.branches[static_cast<std::size_t>(id)];
    const auto isThere = [&](int child) { return child >= 0 && child < count; };
    if (branch.info.id != id || !std::ranges::all_of(branch.info.idBranches, isThere)) return false;
    if (!std::ranges::all_of(branch.points, [](const BranchPoint& point) { return IsFinite(point.getPoint()); }))
      return false;
  }
  return count > 0;
}

}  // namespace

std::optional<BotPath> BotPath::FromJson(std::string_view json) {
  BotPath path;
  if (!ReadJson(json, path) || !IsSound(path)) return std::nullopt;
  return path;
}

std::optional<Vec3> PathWalk::Point() const {
  if (IsEmpty() || m_index >= static_cast<int>(Current().points.size())) return std::nullopt;
  return Current().points[static_cast<std::size_t>(m_index)].getPoint();
}

void PathWalk::Advance() {
  if (IsEmpty() || ++m_index < static_cast<int>(Current().points.size())) return;
  m_branch = NextBranch();
  m_index = 0;
}

int PathWalk::NextBranch() const {
  constexpr float Closed = 5;  // metres; a last branch that ends this near to the path's start leads back to it
  const Branch &root = m_path.branches.front(), &ended = Current();
  const auto& children = ended.info.idBranches;
  if (!children.empty()) {
    return children[static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(children.size())))];
  }
  if (m_branch == 0 || ended.points.empty() || root.points.empty()) return 0;
  const Vec3 end = ended.points.back().getPoint(), start = root.points.front().getPoint();
  return glm::distance(end, start) < Closed ? 0 : Random::Shared().Below(m_branch);
}

bool PathWalk::SetPlace(int branch, int index) {
  if (branch < 0 || branch >= static_cast<int>(m_path.branches.size())) return false;
  m_branch = branch;
  m_index = std::max(index, 0);
  return true;
}

}  // namespace game
