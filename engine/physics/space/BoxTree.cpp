#include "engine/physics/space/BoxTree.h"

#include <numeric>

namespace engine {
namespace {

constexpr int Bins = 12;

// The chance that a ray goes through the box, times a constant.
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

  // Where to cut the part in two, so that a ray has the least work with both halves. Sorts the boxes accordingly.
  std::size_t Cut(const Part& part) {
    Bounds middles = NoBounds;
    for (std::size_t i = part.first; i < part.last; ++i) {
      const Vec3 middle = Box(i).Middle();
      middles = Joined(middles, {middle, middle});
    }
    float best = std::numeric_limits<float>::infinity();
    int bestAxis = -1, bestBin = 0;
    for (int axis = 0; axis < 3; ++axis) {
      if (!(middles.max[axis] - middles.min[axis] > 1e-6f)) continue;
      const auto [cost, bin] = CheapestBin(part, middles, axis);
      if (cost < best) {
        best = cost;
        bestAxis = axis;
        bestBin = bin;
      }
    }
    if (bestAxis < 0) return (part.first + part.last) / 2;
    const auto begin = order.begin();
    const auto cut = std::partition(begin + part.first, begin + part.last, [&](std::uint32_t box) {
      return BinOf(m_boxes[box], middles, bestAxis) <= bestBin;
    });
    return cut - begin;
  }

  static int BinOf(const Bounds& box, const Bounds& middles, int axis) {
    const float share = (box.Middle()[axis] - middles.min[axis]) / (middles.max[axis] - middles.min[axis]);
    return share > 0 ? std::min(Bins - 1, int(std::min(share, 1.0f) * Bins)) : 0;  // 0 also if `share` is no number
  }

  std::pair<float, int> CheapestBin(const Part& part, const Bounds& middles, int axis) const {
    struct Bin {
      Bounds bounds = NoBounds;
      int count = 0;
      void Add(const Bin& other) {
        bounds = Joined(bounds, other.bounds);
        count += other.count;
      }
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
  m_cost = 0;
  m_leaves.assign(boxes.size(), 0);
  if (boxes.empty()) return {};
  Builder builder(boxes, boxesPerLeaf, m_nodes);
  builder.Grow(builder.Range(0, boxes.size()), 0);
  std::vector<Bounds> sorted;
  sorted.reserve(boxes.size());
  for (std::uint32_t box : builder.order) sorted.push_back(boxes[box]);
  for (std::uint32_t lane = 0; lane < m_nodes.size() * Width; ++lane) {
    const Child child = m_nodes[lane / Width].children[lane % Width];
    std::fill_n(m_leaves.begin() + child.first, child.count, lane);
    if (child.count == 0 && child.first > 0) m_nodes[child.first].parent = lane;
  }
  Refit(sorted);
  return std::move(builder.order);
}

void BoxTree::Refit(std::span<const Bounds> boxes) {
  for (std::uint32_t lane = m_nodes.size() * Width; lane-- > 0;)  // backwards: children stand behind their parents
    Set(lane, BoundsOf(m_nodes[lane / Width].children[lane % Width], boxes));
}

void BoxTree::Refit(std::span<const Bounds> boxes, std::uint32_t moved) {
  std::uint32_t lane = m_leaves[moved];
  while (Set(lane, BoundsOf(m_nodes[lane / Width].children[lane % Width], boxes)) && lane >= Width)
    lane = m_nodes[lane / Width].parent;
}

Bounds BoxTree::BoundsOf(Child child, std::span<const Bounds> boxes) const {
  Bounds all = NoBounds;
  for (std::uint32_t i = 0; i < child.count; ++i) all = Joined(all, boxes[child.first + i]);
  if (child.count > 0 || child.first == 0) return all;
  const Node& node = m_nodes[child.first];
  for (int axis = 0; axis < 3; ++axis) {
    const Lanes least = node.sides[axis], most = node.sides[axis + 3];
    all.min[axis] = std::min(std::min(least[0], least[1]), std::min(least[2], least[3]));
    all.max[axis] = std::max(std::max(most[0], most[1]), std::max(most[2], most[3]));
  }
  return all;
}

// False: the bounds are the same as before.
bool BoxTree::Set(std::uint32_t lane, const Bounds& bounds) {
  Node& node = m_nodes[lane / Width];
  Bounds old;
  for (int axis = 0; axis < 3; ++axis) {
    old.min[axis] = node.sides[axis][lane % Width];
    old.max[axis] = node.sides[axis + 3][lane % Width];
    node.sides[axis][lane % Width] = bounds.min[axis];
    node.sides[axis + 3][lane % Width] = bounds.max[axis];
  }
  m_cost += Surface(bounds) - Surface(old);
  return old.min != bounds.min || old.max != bounds.max;
}

}  // namespace engine
