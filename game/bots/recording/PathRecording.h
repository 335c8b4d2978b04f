#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/bots/BotPath.h"

namespace game {

// A path for bots while somebody records it: a tree of branches from one spawn point.
class PathRecording {
 public:
  explicit PathRecording(Vec3 spawn);

  void AddPoint(Vec3 place);  // to the current branch; if others already go on from its end, to a new one there
  bool AddBranch();           // at the end of the current branch; false: the current one has no points yet
  void Select(int branch) { m_current = branch; }

  int Current() const { return m_current; }
  const std::vector<Branch>& Branches() const { return m_path.branches; }
  std::optional<Vec3> End(int branch) const;  // the branch's last point; empty: it has none
  std::string Label(int branch) const;        // "Root", or say "2.1" for the first child of the root's second child

  bool IsEmpty() const { return Branches().front().points.empty(); }
  std::string ToJson() const;

 private:
  Branch& At(int branch) { return m_path.branches[static_cast<std::size_t>(branch)]; }

  BotPath m_path;
  int m_current = 0;
};

}  // namespace game
