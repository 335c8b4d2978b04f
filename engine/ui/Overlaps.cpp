#include "engine/ui/Overlaps.h"

#include <algorithm>
#include <ranges>
#include <span>

#include "engine/core/Device.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "engine/ui/drawing/DrawingBuilder.h"

namespace engine {
namespace {

constexpr int Readable = 96;  // least alpha (0..255) of letters that one can read
constexpr int Opaque = 190;   // least alpha (0..255) of what hides all below

// What the last frame has drawn of a graphic.
struct Shown {
  const Graphic* graphic;
  Ref<Widget> widget = {};         // the button or other widget that it belongs to; none: it can't be pressed
  std::vector<Bounds> signs = {};  // what one reads: letters, or the parts of an icon
  std::vector<Bounds> solid = {};  // what hides all below
  Bounds signBox = NoBounds, solidBox = NoBounds;

  bool IsText() const { return dynamic_cast<const Text*>(graphic); }

  void Add(std::span<const UiVertex> triangle) {
    constexpr float Edge = 0.2f;  // share of a letter's picture that is empty on each side of the letter
    Bounds part = NoBounds;
    for (const UiVertex& corner : triangle) part = Joined(part, {Vec3(corner.position, 0), Vec3(corner.position, 0)});
    const int alpha = int(triangle[0].rgba >> 24);
    const float height = part.max.y - part.min.y;
    const Device& device = Device::Current();
    const Bounds screen{Vec3(0), Vec3(device.screenWidth, device.screenHeight, 0)};
    if (height < 1 || !Overlaps(part, screen)) return;  // scaled to nothing, or moved away
    if (triangle[0].edge > 0) {
      part = Grown(part, -height * Edge);
      part.min.z = part.max.z = 0;
      if (alpha >= Readable) AddSign(part);
    } else if (alpha >= Opaque && !dynamic_cast<const TextureImage*>(graphic)) {  // textures may have holes
      solid.push_back(part);
      solidBox = Joined(solidBox, part);
    }
  }
  void AddIcon() {
    constexpr int Parts = 4;  // in each row and column
    const Vec3 size = (solidBox.max - solidBox.min) / float(Parts);
    for (int i = 0; i < Parts * Parts && !solid.empty(); ++i) {
      const Vec3 at = solidBox.min + size * Vec3(i % Parts, i / Parts, 0);
      AddSign({at, at + size});
    }
  }
  bool Hides(Vec3 place) const {
    return std::ranges::any_of(solid, [&](const Bounds& part) { return Overlaps(part, {place, place}); });
  }
  // A place where letters of both texts overlap. None if both texts have the same bounds: such texts are copies, which
  // the game's code will move apart.
  std::optional<Vec3> Meets(const Shown& other) const {
    if (signBox.min == other.signBox.min && signBox.max == other.signBox.max) return {};
    for (const Bounds& letter : signs) {
      const auto met = std::ranges::find_if(other.signs, [&](const Bounds& one) { return Overlaps(letter, one); });
      if (met != other.signs.end()) return (glm::max(letter.min, met->min) + glm::min(letter.max, met->max)) * 0.5f;
    }
    return {};
  }

 private:
  void AddSign(const Bounds& sign) {
    signs.push_back(sign);
    signBox = Joined(signBox, sign);
  }
};

// All graphics that the last frame has drawn, front to back.
std::vector<Shown> AllShown() {
  const std::span<const UiVertex> vertices = UiDrawings::Current().overlay.vertices;
  std::vector<Shown> all;
  std::size_t end = vertices.size();
  for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn() | std::views::reverse) {
    const std::size_t next = std::exchange(end, drawn.first);
    if (!drawn.graphic) continue;  // destroyed after it was drawn
    Shown& shown = all.emplace_back(drawn.graphic.Get(), drawn.graphic->Object().FindInParents<Widget>());
    const auto* image = dynamic_cast<const Image*>(shown.graphic);
    for (std::size_t i = drawn.first; i < next; i += 3) shown.Add(vertices.subspan(i, 3));
    if (image && image->keepAspect) shown.AddIcon();
  }
  return all;
}

// A sign, that is a text or an icon, and all that is drawn over or under it.
class Spot {
 public:
  Spot(const Shown& sign, const std::vector<Shown>& all) : m_sign(sign) {
    for (const Shown& other : all) {
      if (&other == &sign) m_above = m_near.size();
      if (&other == &sign || Overlaps(other.solidBox, sign.signBox) || Overlaps(other.signBox, sign.signBox))
        m_near.push_back(&other);
    }
  }

  void FindOverlaps(std::vector<UiOverlap>& overlaps) const {
    const auto add = [&](const Shown& above, const Shown& below, bool areTexts = false) {
      overlaps.push_back({above.graphic, below.graphic, areTexts});
    };
    for (const Shown* text : Above()) {
      const std::optional<Vec3> met = text->IsText() && m_sign.IsText() ? text->Meets(m_sign) : std::nullopt;
      if (met && !FirstThatHides(Above(), *met)) add(*text, m_sign, /*areTexts=*/true);
    }
    constexpr float Much = 0.3f;  // share of a sign; a smaller overlap may be only the air around an icon
    const Shown *cover = nullptr, *ground = nullptr;
    const float covered = Share(&Spot::CoverAt, cover), standing = Share(&Spot::GroundAt, ground);
    const bool isUnseen = covered == 1 && !m_sign.widget;  // the sign is hidden on purpose
    if (covered > Much && !isUnseen) add(*cover, m_sign);
    if (standing > Much && standing < 1) add(m_sign, *ground);
  }

 private:
  using Layers = std::span<const Shown* const>;

  Layers Above() const { return Layers(m_near).first(m_above); }
  Layers Below() const { return Layers(m_near).subspan(m_above + 1); }
  static const Shown* FirstThatHides(Layers layers, Vec3 place) {
    const auto found = std::ranges::find_if(layers, [&](const Shown* one) { return one->Hides(place); });
    return found == layers.end() ? nullptr : *found;
  }
  bool IsOfAnotherButton(const Shown& other) const {
    return other.widget && !m_sign.graphic->Object().IsAtOrBelow(other.widget->Object()) &&
           !(m_sign.widget && other.widget->Object().IsAtOrBelow(m_sign.widget->Object()));
  }

  // The graphic of another button that hides the sign at `place`. Null: none does, or something else does, too.
  const Shown* CoverAt(Vec3 place) const {
    const Shown* cover = FirstThatHides(Above(), place);
    if (!cover || !IsOfAnotherButton(*cover)) return nullptr;
    const auto hidesToo = [&](const Shown* one) { return one->widget != cover->widget && one->Hides(place); };
    return std::ranges::any_of(Above(), hidesToo) ? nullptr : cover;
  }
  const Shown* GroundAt(Vec3 place) const {
    const Shown* ground = m_sign.widget ? FirstThatHides(Below(), place) : nullptr;
    return ground && IsOfAnotherButton(*ground) ? ground : nullptr;
  }
  // The share of the sign's parts at which `find` finds something; `found` gets the last thing found.
  float Share(const Shown* (Spot::*find)(Vec3) const, const Shown*& found) const {
    float parts = 0;
    for (const Bounds& part : m_sign.signs) {
      const Shown* other = (this->*find)(part.Middle());
      if (!other) continue;
      found = other;
      ++parts;
    }
    return parts / float(m_sign.signs.size());
  }

  const Shown& m_sign;
  std::vector<const Shown*> m_near;  // front to back
  std::size_t m_above = 0;           // how many of m_near are in front of the sign
};

}  // namespace

std::vector<UiOverlap> FindOverlaps() {
  std::vector<UiOverlap> overlaps;
  const std::vector<Shown> all = AllShown();
  for (const Shown& sign : all) {
    if (!sign.signs.empty()) Spot(sign, all).FindOverlaps(overlaps);
  }
  return overlaps;
}

}  // namespace engine
