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
  const float seen = Seen(), size = m_item->Size()[Axis()], wish = size + m_spacing;
  const float fitting = m_wholePages ? std::max(std::floor((seen + m_spacing) / wish), 1.0f) : seen / wish;
  const int lines = (m_count + m_perLine - 1) / m_perLine;
  const auto count = static_cast<float>(lines);
  if (m_wholePages) {
    const float pitch = seen / fitting;
    return {(pitch - size) / 2, pitch, std::max(std::ceil(count / fitting), 1.0f) * seen, lines};
  }
  if (IsEndless()) return {m_spacing / 2, wish, Laps * count * wish, lines};
  const float used = std::max(count * wish - m_spacing, 0.0f) + 2 * m_padding;
  const float spare = m_alignToCenter ? std::max(seen - used, 0.0f) / 2 : 0;
  const bool fillsView = m_alignToCenter || m_begin == Side::Bottom;
  return {m_padding + spare, wish, fillsView ? std::max(used, seen) : used, lines};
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
  const float before = (Gone() - track.lead) / track.pitch, behind = before + Seen() / track.pitch;
  const int lines = IsEndless() ? track.lines * static_cast<int>(Laps) : track.lines, lap = track.lines * m_perLine;
  // One more at each end, for what the list moves until it is drawn.
  const int first = std::clamp(static_cast<int>(std::floor(before)) - 1, 0, lines) * m_perLine;
  const int end = std::clamp(static_cast<int>(std::ceil(behind)) + 1, 0, lines) * m_perLine;
  for (int slot = first; slot < end; ++slot) {
    const int entry = slot % lap;
    if (entry >= m_count) continue;
    View* const shown = FindBy(m_views, slot, &View::slot);
    View& view = shown ? *shown : Take(first, end);
    view.isStale |= std::exchange(view.slot, slot) != slot;
    Place(view, track);
    if (!std::exchange(view.isStale, false)) continue;
    view.object->SetActive(true);
    m_showEntry(*view.object, entry);
  }
  for (const View& view : m_views) view.object->SetActive(!view.isStale && view.slot >= first && view.slot < end);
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

// One that isn't seen.
CarouselScroller::View& CarouselScroller::Take(int first, int end) {
  const auto left = std::ranges::find_if(m_views, [&](const View& v) { return v.slot < first || v.slot >= end; });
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
