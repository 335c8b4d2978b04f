#include <algorithm>
#include <ranges>
#include <span>

#include "engine/ui/UiFile.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/drawing/DrawingBuilder.h"

namespace engine {
namespace {

constexpr int Readable = 96, Opaque = 200;  // alpha

// What the last frame has drawn of a graphic.
struct Shown {
  const Graphic* graphic;
  Bounds box = NoBounds;             // around its letters
  std::vector<Bounds> letters = {};  // of a text
  std::vector<Bounds> solid = {};    // what hides all below

  void Add(std::span<const UiVertex> triangle) {
    constexpr float Edge = 0.2f;  // of a letter's picture, around the letter
    Bounds part = NoBounds;
    for (const UiVertex& corner : triangle) part = Joined(part, {Vec3(corner.position, 0), Vec3(corner.position, 0)});
    const int alpha = int(triangle[0].rgba >> 24);
    if (triangle[0].edge == 0) {
      if (alpha >= Opaque) solid.push_back(part);
    } else if (alpha >= Readable) {
      letters.push_back(Grown(part, (part.min.y - part.max.y) * Edge));
      letters.back().min.z = letters.back().max.z = 0;
      box = Joined(box, letters.back());
    }
  }
  // Where a letter lies over one of the other's. In the same place stand copies that code moves.
  std::optional<Vec3> Meets(const Shown& other) const {
    if (!Overlaps(box, other.box) || (box.min == other.box.min && box.max == other.box.max)) return {};
    for (const Bounds& letter : letters) {
      const auto met = std::ranges::find_if(other.letters, [&](const Bounds& one) { return Overlaps(letter, one); });
      if (met != other.letters.end()) return (glm::max(letter.min, met->min) + glm::min(letter.max, met->max)) * 0.5f;
    }
    return {};
  }
  bool Hides(Vec3 place) const {
    return std::ranges::any_of(solid, [&](const Bounds& part) { return Overlaps(part, {place, place}); });
  }
};

std::vector<Shown> AllShown() {
  const std::span<const UiVertex> vertices = UiDrawings::Current().overlay.vertices;
  std::vector<Shown> all;
  std::size_t end = vertices.size();
  for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn() | std::views::reverse) {
    const std::size_t next = std::exchange(end, drawn.first);
    if (!drawn.graphic) continue;  // destroyed since
    Shown& shown = all.emplace_back(drawn.graphic.Get());
    for (std::size_t i = drawn.first; i < next; i += 3) shown.Add(vertices.subspan(i, 3));
  }
  return all;
}

}  // namespace

std::vector<UiProblem> CheckTexts() {
  std::vector<UiProblem> problems;
  const std::vector<Shown> all = AllShown();
  for (auto below = all.begin(); below != all.end(); ++below) {
    for (auto above = all.begin(); above != below; ++above) {
      const std::optional<Vec3> place = above->Meets(*below);
      if (!place || std::any_of(all.begin(), below, [&](const Shown& one) { return one.Hides(*place); })) continue;
      problems.push_back({above->graphic->Object().Path(), 0, "lies over the text " + below->graphic->Object().Path()});
    }
  }
  return problems;
}

}  // namespace engine
