#include "game/gui/widgets/scrolling/CarouselScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/UiRect.h"

namespace game {
namespace {

constexpr float Laps = 3;  // of an endless list, which always stands in the middle one

const Registered<CarouselHorizontalScroller> registeredHorizontal;
const Registered<CarouselVerticalScroller> registeredVertical;
const Registered<CarouselChatScroller> registeredChat;

}  // namespace

CarouselScroller::CarouselScroller(Side begin) : m_begin(begin) {
  horizontal = begin == Side::Left;
  vertical = !horizontal;
  inertia.Value = 0.135f;  // these lists are long
}

void CarouselScroller::Init(int count, ShowEntry showEntry, int first) {
  m_showEntry = std::move(showEntry);
  SetCount(count);
  ScrollTo(first);
}

void CarouselScroller::SetCount(int count) {
  m_item->Object().SetActive(false);
  m_count = count;
  for (View& view : m_views) view.isStale = true;
  Fit(Lay());
}

void CarouselScroller::SetItemSize(Vec2 size) { m_item->SetSize(size); }

void CarouselScroller::ScrollTo(int index) {
  const Track track = Lay();
  const float before = static_cast<float>(index / m_perLine) * track.pitch, seen = Seen();
  if (m_wholePages) return SetGone(std::floor((before + track.lead) / seen) * seen);
  SetGone(before + (IsEndless() ? track.length / Laps : 0));
}

int CarouselScroller::FirstSeen() const {
  const Track track = Lay();
  const int line = static_cast<int>(std::lround(Gone() / track.pitch));
  return track.lines > 0 ? line % track.lines * m_perLine : 0;
}

float CarouselScroller::Seen() const { return RectOf(*content->Object().Parent())->Size()[Axis()]; }

// What is seen whole needs no second time.
bool CarouselScroller::IsEndless() const {
  return m_looped && static_cast<float>(m_count) * (m_item->Size()[Axis()] + m_spacing) >= Seen();
}

CarouselScroller::Track CarouselScroller::Lay() const {
  const float seen = Seen(), size = m_item->Size()[Axis()], pitch = size + m_spacing;
  const int lines = (m_count + m_perLine - 1) / m_perLine;
  const auto count = static_cast<float>(lines);
  if (m_wholePages) {
    const float onPage = std::max(std::floor((seen + m_spacing) / pitch), 1.0f), pages = std::ceil(count / onPage);
    return {.lead = (seen / onPage - size) / 2,
            .pitch = seen / onPage,
            .length = std::max(pages, 1.0f) * seen,
            .lines = lines};
  }
  if (IsEndless()) return {.lead = m_spacing / 2, .pitch = pitch, .length = Laps * count * pitch, .lines = lines};
  const float used = std::max(count * pitch - m_spacing, 0.0f) + 2 * m_padding;
  const float aside = m_alignToCenter ? std::max(seen - used, 0.0f) / 2 : 0;
  const bool fillsView = m_alignToCenter || m_begin == Side::Bottom;
  return {.lead = m_padding + aside, .pitch = pitch, .length = fillsView ? std::max(used, seen) : used, .lines = lines};
}

float CarouselScroller::Gone() const {
  const Vec2 free = Free(), position = Position();
  return m_begin == Side::Top ? (1 - position.y) * free.y : (position * free)[Axis()];
}

void CarouselScroller::SetGone(float distance) {
  const float free = Free()[Axis()], part = free > 0 ? std::clamp(distance / free, 0.0f, 1.0f) : 0;
  SetPosition(m_begin == Side::Top ? Vec2(0, 1 - part) : Vec2(part));
}

void CarouselScroller::OnLateFrame() {
  if (!m_showEntry) return;
  const Track track = Lay();
  Fit(track);
  StayInTheMiddle(track);
  const Slots near = FindNear(track);
  for (int slot = near.first; slot < near.end; ++slot) Show(slot, near, track);
  for (const View& view : m_views) view.object->SetActive(!view.isStale && near.Has(view.slot));
}

// What is seen, and one line more at each end, for what the list moves until it is drawn.
CarouselScroller::Slots CarouselScroller::FindNear(const Track& track) const {
  const float before = (Gone() - track.lead) / track.pitch, behind = before + Seen() / track.pitch;
  const int lines = IsEndless() ? track.lines * static_cast<int>(Laps) : track.lines;
  return {.first = std::clamp(static_cast<int>(std::floor(before)) - 1, 0, lines) * m_perLine,
          .end = std::clamp(static_cast<int>(std::ceil(behind)) + 1, 0, lines) * m_perLine};
}

void CarouselScroller::Show(int slot, const Slots& near, const Track& track) {
  const int entry = slot % (track.lines * m_perLine);
  if (entry >= m_count) return;  // the last line isn't full
  View* const shown = FindBy(m_views, slot, &View::slot);
  View& view = shown ? *shown : Take(near);
  view.isStale |= std::exchange(view.slot, slot) != slot;
  Place(view, track);
  if (!std::exchange(view.isStale, false)) return;
  view.object->SetActive(true);
  m_showEntry(*view.object, entry);
}

void CarouselScroller::Fit(const Track& track) {
  Vec2 size = content->Size();
  if (std::exchange(size[Axis()], track.length) != track.length) content->SetSize(size);
}

void CarouselScroller::StayInTheMiddle(const Track& track) {
  if (!IsEndless()) return;
  const float lap = track.length / Laps;
  const int turns = static_cast<int>(std::floor(Gone() / lap)) - 1;
  if (turns == 0) return;
  SetGone(Gone() - static_cast<float>(turns) * lap);
  for (View& view : m_views) view.slot -= turns * track.lines * m_perLine;
}

// One that isn't needed elsewhere.
CarouselScroller::View& CarouselScroller::Take(const Slots& near) {
  const auto left = std::ranges::find_if(m_views, [&](const View& view) { return !near.Has(view.slot); });
  if (left != m_views.end()) return *left;
  return m_views.emplace_back(SceneObject::Copy(m_item->Object(), {.parent = content->Object()}));
}

void CarouselScroller::Place(const View& view, const Track& track) const {
  UiRect& rect = *RectOf(*view.object);
  const Vec2 size = m_item->Size();
  const float distance = track.lead + static_cast<float>(view.slot / m_perLine) * track.pitch;
  rect.PlaceFromTopLeft(Axis(), m_begin == Side::Bottom ? track.length - distance - size[Axis()] : distance,
                        size[Axis()]);
  if (m_perLine == 1) return;  // across it stands as the item does
  const int across = 1 - Axis();
  rect.PlaceFromTopLeft(across, m_padding + static_cast<float>(view.slot % m_perLine) * (size[across] + m_spacing),
                        size[across]);
}

void CarouselChatScroller::SetCount(int count) {
  const bool readsNewest = Free().y == 0 || Position().y < 0.001f;
  CarouselScroller::SetCount(count);
  if (readsNewest) SetPosition({0, 0});
}

}  // namespace game
