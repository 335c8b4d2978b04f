#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// A ray prepared for tests with many boxes. Its direction is never exactly along an axis: such a ray would miss every
// box and triangle along whose side it runs, like one straight down on the corner of a grid.
struct RayLine {
  RayLine(Vec3 origin, Vec3 direction);
  Vec3 origin, direction, inverse;
};

// Finds boxes among thousands: those that a ray goes through, nearest first, and those that touch a region.
class BoxTree {
 public:
  // Returns the order of the boxes in the tree. Visitors are given places in this order.
  std::vector<std::uint32_t> Build(std::span<const Bounds> boxes, int boxesPerLeaf);
  // Adapts the tree to boxes that have moved. `boxes` stand in the tree's order.
  void Refit(std::span<const Bounds> boxes);                       // any number have moved
  void Refit(std::span<const Bounds> boxes, std::uint32_t moved);  // only the box at place `moved` has
  // How much work a ray is on average, in a unit of its own. It grows as boxes move; Build makes it small again.
  float Cost() const { return m_cost; }

  // visit(place, reach) returns how far the ray still reaches.
  template <class Visit> float AlongRay(const RayLine& ray, float reach, Visit&& visit) const;
  // visit(place) returns false to end the search.
  template <class Visit> bool Touching(const Bounds& region, Visit&& visit) const;

 private:
  static constexpr int Width = 4;
  static constexpr int MaxDepth = 64;
  using Lanes = float __attribute__((vector_size(Width * sizeof(float))));
  struct Child {
    std::uint32_t first : 28 = 0, count : 4 = 0;  // count 0: `first` is a node; otherwise it is the first box of a leaf
  };
  struct Node {
    Lanes sides[6];  // least x, y, z, greatest x, y, z of each child
    Child children[Width];
    std::uint32_t parent = 0;  // the lane that leads here: the parent's index times Width, plus the child's
  };
  class Builder;

  Bounds BoundsOf(Child child, std::span<const Bounds> boxes) const;
  bool Set(std::uint32_t lane, const Bounds& bounds);

  std::vector<Node> m_nodes;
  std::vector<std::uint32_t> m_leaves;  // for each box, the lane that leads to its leaf
  float m_cost = 0;
};

template <class Visit> float BoxTree::AlongRay(const RayLine& ray, float reach, Visit&& visit) const {
  if (m_nodes.empty()) return reach;
  struct Open {
    Child child;
    float entry;
  } open[Width * MaxDepth];
  int count = 0;
  open[count++] = {{}, 0};
  const int nearX = ray.direction.x < 0 ? 3 : 0, nearY = ray.direction.y < 0 ? 4 : 1,
            nearZ = ray.direction.z < 0 ? 5 : 2;
  const Lanes zero{};
  const Lanes originX = zero + ray.origin.x, originY = zero + ray.origin.y, originZ = zero + ray.origin.z;
  while (count > 0) {
    const Open next = open[--count];
    if (next.entry > reach) continue;
    if (next.child.count > 0) {
      for (std::uint32_t i = 0; i < next.child.count; ++i) reach = visit(next.child.first + i, reach);
      continue;
    }
    const Node& node = m_nodes[next.child.first];
    const auto later = [](Lanes a, Lanes b) { return a > b ? a : b; };
    const auto sooner = [](Lanes a, Lanes b) { return a < b ? a : b; };
    const Lanes entry =
        later(later((node.sides[nearX] - originX) * ray.inverse.x, zero),
              later((node.sides[nearY] - originY) * ray.inverse.y, (node.sides[nearZ] - originZ) * ray.inverse.z));
    const Lanes exit = sooner(
        sooner((node.sides[3 - nearX] - originX) * ray.inverse.x, zero + reach),
        sooner((node.sides[5 - nearY] - originY) * ray.inverse.y, (node.sides[7 - nearZ] - originZ) * ray.inverse.z));
    const auto passed = entry <= exit * 1.000001f;  // rounding must not lose a flat box
    const int before = count;
    for (int i = 0; i < Width; ++i) {
      if (!passed[i]) continue;
      int at = count++;
      for (; at > before && open[at - 1].entry < entry[i]; --at) open[at] = open[at - 1];
      open[at] = {node.children[i], entry[i]};
    }
  }
  return reach;
}

template <class Visit> bool BoxTree::Touching(const Bounds& region, Visit&& visit) const {
  if (m_nodes.empty()) return true;
  Child open[Width * MaxDepth];
  int count = 0;
  open[count++] = {};
  while (count > 0) {
    const Child next = open[--count];
    if (next.count > 0) {
      for (std::uint32_t i = 0; i < next.count; ++i)
        if (!visit(next.first + i)) return false;
      continue;
    }
    const Node& node = m_nodes[next.first];
    const auto touched = (node.sides[0] <= region.max.x) & (node.sides[1] <= region.max.y) &
                         (node.sides[2] <= region.max.z) & (node.sides[3] >= region.min.x) &
                         (node.sides[4] >= region.min.y) & (node.sides[5] >= region.min.z);
    for (int i = 0; i < Width; ++i)
      if (touched[i] && (node.children[i].count || node.children[i].first)) open[count++] = node.children[i];
  }
  return true;
}

}  // namespace engine
