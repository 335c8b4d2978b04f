#pragma once
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Math.h"
#include "game/foundation/Game.h"

namespace game {

struct BranchPoint {
  float x = 0, y = 0, z = 0;
  BranchPoint() = default;
  explicit BranchPoint(Vec3 point) : x(point.x), y(point.y), z(point.z) {}
  Vec3 getPoint() const { return {x, y, z}; }
  static void Fields(auto&& field) { field(Names<&BranchPoint::x, &BranchPoint::y, &BranchPoint::z>); }
};

struct BranchInfo {
  int id = 0, idParent = -1;    // id: the branch's index in the path
  std::vector<int> idBranches;  // ids of the branches that go on from its last point
};

struct Branch {
  BranchInfo info;
  BranchPoint respawnPoint;  // only the first branch has one
  std::vector<BranchPoint> points;
};

// A way for bots, recorded or made with its map: "BotPath/SCENE/path_N.json". It begins at one spawn and may fork.
struct BotPath {
  std::vector<Branch> branches;

  static std::optional<BotPath> FromJson(std::string_view json);  // empty: no bot could walk such a path
  Vec3 Start() const { return branches.front().respawnPoint.getPoint(); }
};

// A bot's place on a path. The walk never ends: after the last branch it goes back to an earlier one.
class PathWalk {
 public:
  PathWalk() = default;
  explicit PathWalk(BotPath path) : m_path(std::move(path)) {}

  bool IsEmpty() const { return m_path.branches.empty(); }
  std::optional<Vec3> Point() const;  // where to go now; empty: the branch has no points
  void Advance();                     // goes on to the next point, or into another branch

  int BranchId() const { return m_branch; }
  int Index() const { return m_index; }
  bool SetPlace(int branch, int index);  // false: the path has no such branch

 private:
  const Branch& Current() const { return m_path.branches[static_cast<std::size_t>(m_branch)]; }
  int NextBranch() const;

  BotPath m_path;
  int m_branch = 0, m_index = 0;
};

}  // namespace game
