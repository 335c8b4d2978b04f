#include "engine/physics/BoxTree.h"

#include <numeric>

namespace engine {
namespace {

constexpr int Bins = 12;

Vec3 Middle(const Bounds& box) { return (box.min + box.max) * 0.5f; }

// The chance that a ray passes the box, but for a factor.
float Surface(const Bounds& box) {
  const Vec3 size = glm::max(box.max - box.min, Vec3{0});
  return size.x * size.y + size.y * size.z + size.z * size.x;
}

}  // namespace

RayLine::RayLine(Vec3 origin, Vec3 direction) : origin(origin), direction(direction) {
  constexpr float least = 1e-12f;
  for (int axis = 0; axis < 3; ++axis)
    if (std::abs(direction[axis]) < least) this->direction[axis] = std::copysign(least, direction[axis]);
  inverse = 1.0f / this->direction;
}

class BoxTree::Builder {
 public:
  Builder(std::span<const Bounds> boxes, int boxesPerLeaf, std::vector<Node>& nodes)
      : order(boxes.size()), m_boxes(boxes), m_perLeaf(boxesPerLeaf), m_nodes(nodes) {
    std::iota(order.begin(), order.end(), 0u);
  }

  std::vector<std::uint32_t> order;

  struct Part {
    std::size_t first, last;
    float surface;
    std::size_t Count() const { return last - first; }
  };

  Part Range(std::size_t first, std::size_t last) const {
    Bounds all = NoBounds;
    for (std::size_t i = first; i < last; ++i) all = Joined(all, Box(i));
    return {first, last, Surface(all)};
  }

  // Splits the largest part until there is one for each child.
  std::uint32_t Grow(const Part& whole, int depth) {
    Part parts[Width] = {whole};
    int count = 1;
    while (count < Width) {
      Part* largest = nullptr;
      for (Part& part : std::span(parts, count))
        if (part.Count() > std::size_t(m_perLeaf) && (!largest || part.surface > largest->surface)) largest = &part;
      if (!largest) break;
      const Part old = *largest;
      const std::size_t cut = depth < MaxDepth / 2 ? Cut(old) : (old.first + old.last) / 2;
      *largest = Range(old.first, cut);
      parts[count++] = Range(cut, old.last);
    }
    const std::uint32_t index = m_nodes.size();
    m_nodes.emplace_back();
    for (int i = 0; i < count; ++i) {
      const Part& part = parts[i];
      Child child{std::uint32_t(part.first), std::uint32_t(part.Count())};
      if (part.Count() > std::size_t(m_perLeaf)) child = {Grow(part, depth + 1), 0};
      m_nodes[index].children[i] = child;
    }
    return index;
  }

 private:
  const Bounds& Box(std::size_t place) const { return m_boxes[order[place]]; }

  // Where the two halves together cost a ray the least; boxes are sorted accordingly.
  std::size_t Cut(const Part& part) {
    Bounds middles = NoBounds;
    for (std::size_t i = part.first; i < part.last; ++i) {
      const Vec3 middle = Middle(Box(i));
      middles = Joined(middles, {middle, middle});
    }
    float best = std::numeric_limits<float>::infinity();
    int bestAxis = -1, bestBin = 0;
    for (int axis = 0; axis < 3; ++axis) {
      if (!(middles.max[axis] - middles.min[axis] > 1e-6f)) continue;
      const auto [cost, bin] = CheapestBin(part, middles, axis);
      if (cost < best) best = cost, bestAxis = axis, bestBin = bin;
    }
    if (bestAxis < 0) return (part.first + part.last) / 2;
    const auto begin = order.begin();
    const auto cut = std::partition(begin + part.first, begin + part.last, [&](std::uint32_t box) {
      return BinOf(m_boxes[box], middles, bestAxis) <= bestBin;
    });
    return cut - begin;
  }

  static int BinOf(const Bounds& box, const Bounds& middles, int axis) {
    const float share = (Middle(box)[axis] - middles.min[axis]) / (middles.max[axis] - middles.min[axis]);
    return std::min(Bins - 1, int(share * Bins));
  }

  std::pair<float, int> CheapestBin(const Part& part, const Bounds& middles, int axis) const {
    struct Bin {
      Bounds bounds = NoBounds;
      int count = 0;
      void Add(const Bin& other) { bounds = Joined(bounds, other.bounds), count += other.count; }
      float Cost() const { return count ? count * Surface(bounds) : 0; }
    } bins[Bins], left, right;
    for (std::size_t i = part.first; i < part.last; ++i) bins[BinOf(Box(i), middles, axis)].Add({Box(i), 1});
    float rightCosts[Bins];
    for (int i = Bins - 1; i > 0; --i) {
      right.Add(bins[i]);
      rightCosts[i] = right.Cost();
    }
    std::pair<float, int> cheapest{std::numeric_limits<float>::infinity(), 0};
    for (int i = 0; i < Bins - 1; ++i) {
      left.Add(bins[i]);
      if (left.count == 0 || left.count == int(part.Count())) continue;
      cheapest = std::min(cheapest, {left.Cost() + rightCosts[i + 1], i});
    }
    return cheapest;
  }

  std::span<const Bounds> m_boxes;
  int m_perLeaf;
  std::vector<Node>& m_nodes;
};

std::vector<std::uint32_t> BoxTree::Build(std::span<const Bounds> boxes, int boxesPerLeaf) {
  m_nodes.clear();
  if (boxes.empty()) return {};
  Builder builder(boxes, boxesPerLeaf, m_nodes);
  builder.Grow(builder.Range(0, boxes.size()), 0);
  std::vector<Bounds> sorted;
  sorted.reserve(boxes.size());
  for (std::uint32_t box : builder.order) sorted.push_back(boxes[box]);
  Refit(sorted);
  return std::move(builder.order);
}

float BoxTree::Refit(std::span<const Bounds> boxes) {
  float cost = 0;
  for (std::size_t i = m_nodes.size(); i-- > 0;) {  // children stand behind their parents
    Node& node = m_nodes[i];
    for (int lane = 0; lane < Width; ++lane) {
      const Child child = node.children[lane];
      Bounds bounds = NoBounds;
      for (std::uint32_t k = 0; k < child.count; ++k) bounds = Joined(bounds, boxes[child.first + k]);
      if (child.count == 0 && child.first > 0) bounds = BoundsOf(m_nodes[child.first]);
      for (int axis = 0; axis < 3; ++axis) {
        node.sides[axis][lane] = bounds.min[axis];
        node.sides[axis + 3][lane] = bounds.max[axis];
      }
      cost += Surface(bounds);
    }
  }
  return cost;
}

Bounds BoxTree::BoundsOf(const Node& node) {
  Bounds all = NoBounds;
  for (int lane = 0; lane < Width; ++lane)
    for (int axis = 0; axis < 3; ++axis) {
      all.min[axis] = std::min(all.min[axis], node.sides[axis][lane]);
      all.max[axis] = std::max(all.max[axis], node.sides[axis + 3][lane]);
    }
  return all;
}

}  // namespace engine
