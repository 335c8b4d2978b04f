#include "game/bots/recording/PathRecording.h"

#include <algorithm>

namespace game {

PathRecording::PathRecording(Vec3 spawn) { m_path.branches.emplace_back().respawnPoint = BranchPoint(spawn); }

void PathRecording::AddPoint(Vec3 place) {
  if (!At(m_current).info.idBranches.empty()) AddBranch();
  At(m_current).points.emplace_back(place);
}

bool PathRecording::AddBranch() {
  if (At(m_current).points.empty()) return false;
  const int id = static_cast<int>(Branches().size());
  At(m_current).info.idBranches.push_back(id);
  m_path.branches.emplace_back().info = {.id = id, .idParent = m_current};
  m_current = id;
  return true;
}

std::optional<Vec3> PathRecording::End(int branch) const {
  const auto& points = Branches()[static_cast<std::size_t>(branch)].points;
  return points.empty() ? std::nullopt : std::optional(points.back().getPoint());
}

std::string PathRecording::Label(int branch) const {
  const int parent = Branches()[static_cast<std::size_t>(branch)].info.idParent;
  if (parent < 0) return "Root";
  const auto& siblings = Branches()[static_cast<std::size_t>(parent)].info.idBranches;
  const auto place = std::ranges::find(siblings, branch) - siblings.begin() + 1;
  return (parent == 0 ? "" : Label(parent) + ".") + std::to_string(place);
}

std::string PathRecording::ToJson() const { return WriteJson(m_path); }

}  // namespace game
