#include "game/gui/widgets/scrolling/CarouselScroller.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/ui/Layout.h"
#include "engine/ui/UiRect.h"

namespace game {

CarouselScroller::CarouselScroller(int axis) : m_axis(axis) {
  horizontal = axis == 0;
  vertical = !horizontal;
  inertia.Value = 0.135f;  // these long lists glide on for longer than others
}

void CarouselScroller::Init(int count, ShowEntry showEntry, int first) {
  m_showEntry = std::move(showEntry);
  for (const View& view : m_views) view.object->SetActive(false);  // else one could press entries of the old list
  m_longer = {0};
  SetCount(count);
  ScrollTo(first);
}

void CarouselScroller::SetCount(int count) {
  const float gone = Gone();
  m_item->Object().SetActive(false);
  LayoutNow(*m_item);  // the canvas doesn't lay out inactive objects
  m_count = count;
  for (View& view : m_views) view.isStale = true;
  m_longer.resize(static_cast<std::size_t>(Lay().lines) + 1, m_longer.back());
  Fit(Lay());
  SetGone(gone);
}

void CarouselScroller::Insert(int count) {
  const float gone = Gone();
  const int lines = count / m_perLine;
  m_longer.insert(m_longer.begin(), static_cast<std::size_t>(lines), 0);
  SetCount(m_count + count);
  if (gone > 1) SetGone(gone + static_cast<float>(lines) * Lay().pitch);
}

void CarouselScroller::UpdateItem(int index) {
  const int lap = std::max(Lay().lines, 1) * m_perLine;
  for (View& view : m_views) view.isStale |= view.slot % lap == index;
}

void CarouselScroller::SetItemSize(Vec2 size) { m_item->SetSize(size); }

void CarouselScroller::ScrollTo(int index, std::function<void()> then) {
  m_scrolled = std::move(then);
  m_target = index / m_perLine;
  GoTo(*m_target);
}

void CarouselScroller::GoTo(int line) {
  const Track track = Lay();
  const float start = StartOf(line, track), seen = Seen();
  if (m_wholePages) return SetGone(std::floor(start / seen) * seen);
  SetGone(start - track.lead + (track.laps > 1 ? track.length / static_cast<float>(track.laps) : 0));
}

int CarouselScroller::FirstSeen() const {
  const Track track = Lay();
  const int line = LinesBefore(Gone() + track.lead + track.pitch / 2, track) - 1;
  return track.lines > 0 ? line % track.lines * m_perLine : 0;
}

void CarouselScroller::SavePosition(bool resetSavedPositionOnDrag) {
  m_savedPosition = Gone();
  m_resetSavedPositionOnDrag = resetSavedPositionOnDrag;
}

void CarouselScroller::RestorePosition(bool clearAfter) {
  if (!m_savedPosition) return;
  m_target.reset();
  SetGone(*m_savedPosition);
  if (clearAfter) m_savedPosition.reset();
}

void CarouselScroller::OnDrag(PointerEvent& pointer) {
  if (m_resetSavedPositionOnDrag) m_savedPosition.reset();
  ScrollView::OnDrag(pointer);
}

float CarouselScroller::Seen() const { return RectOf(*content->Object().Parent())->Size()[m_axis]; }

// A looped list only repeats itself if it is longer than the view.
bool CarouselScroller::IsEndless() const {
  return m_looped && static_cast<float>(m_count) * (m_item->Size()[m_axis] + m_spacing) >= Seen();
}

CarouselScroller::Track CarouselScroller::Lay() const {
  const float seen = Seen(), size = m_item->Size()[m_axis], pitch = size + m_spacing;
  const int lines = (m_count + m_perLine - 1) / m_perLine;
  const auto count = static_cast<float>(lines);
  if (m_wholePages) {
    const float onPage = std::max(std::floor((seen + m_spacing) / pitch), 1.0f), pages = std::ceil(count / onPage);
    return {.lead = (seen / onPage - size) / 2,
            .pitch = seen / onPage,
            .length = std::max(pages, 1.0f) * seen,
            .lines = lines};
  }
  const float all = count * pitch + m_longer.back();
  if (IsEndless()) return {.lead = m_spacing / 2, .pitch = pitch, .length = 3 * all, .lines = lines, .laps = 3};
  const float used = std::max(all - m_spacing, 0.0f) + 2 * m_padding;
  const float aside = m_alignToCenter ? std::max(seen - used, 0.0f) / 2 : 0;
  const bool fillsView = m_alignToCenter || isReversed;
  return {.lead = m_padding + aside, .pitch = pitch, .length = fillsView ? std::max(used, seen) : used, .lines = lines};
}

float CarouselScroller::StartOf(int line, const Track& track) const {
  const int lines = std::max(track.lines, 1);
  return track.lead + static_cast<float>(line) * track.pitch + m_longer[static_cast<std::size_t>(line % lines)] +
         static_cast<float>(line / lines) * m_longer.back();
}

int CarouselScroller::LinesBefore(float distance, const Track& track) const {
  const auto all = std::views::iota(0, track.lines * track.laps);
  const auto next = std::ranges::partition_point(all, [&](int line) { return StartOf(line, track) < distance; });
  return static_cast<int>(next - all.begin());
}

// Whether the list begins at the top, or at the right: there the scroll position is 1, not 0.
bool CarouselScroller::BeginsHigh() const { return (m_axis == 1) != isReversed; }

float CarouselScroller::Gone() const {
  const float part = Position()[m_axis];
  return Free()[m_axis] * (BeginsHigh() ? 1 - part : part);
}

void CarouselScroller::SetGone(float distance) {
  const float free = Free()[m_axis], part = free > 0 ? std::clamp(distance / free, 0.0f, 1.0f) : 0;
  Vec2 position = Position();
  position[m_axis] = BeginsHigh() ? 1 - part : part;
  SetPosition(position);
}

void CarouselScroller::OnLateFrame() {
  if (!m_showEntry) return;
  const Track track = Lay();
  Fit(track);
  StayInTheMiddle(track);
  const Slots near = FindNear(track);
  for (int slot = near.first; slot < near.end; ++slot) Show(slot, near, track);
  for (const View& view : m_views) view.object->SetActive(!view.isStale && near.Has(view.slot));
  const bool isSettled = !Measure(track);
  if (m_target && !isSettled) GoTo(*m_target);
  const Track measured = Lay();
  for (const View& view : m_views) Place(view, measured);
  if (isSettled) Tell(track.laps == 1 && near.end == track.lines * m_perLine);
}

int CarouselScroller::FirstLine(const Track& track) const {
  constexpr float Hidden = 1;  // canvas units; a line that shows no more than this counts as hidden
  return std::max(LinesBefore(Gone() + Hidden, track) - 1, 0);
}

// The slots in view, and a line more at each end, since the list may still move before it is drawn.
CarouselScroller::Slots CarouselScroller::FindNear(const Track& track) const {
  return {.first = std::max(FirstLine(track) - 1, 0) * m_perLine,
          .end = std::min(LinesBefore(Gone() + Seen(), track) + 1, track.lines * track.laps) * m_perLine};
}

void CarouselScroller::Show(int slot, const Slots& near, const Track& track) {
  const int entry = slot % (track.lines * m_perLine);
  if (entry >= m_count) return;  // the last line isn't full
  View* const shown = FindBy(m_views, slot, &View::slot);
  View& view = shown ? *shown : Take(near);
  const bool isOther = std::exchange(view.slot, slot) != slot;
  m_hasSwapped |= isOther;
  if (!std::exchange(view.isStale, false) && !isOther) return;
  view.object->SetActive(true);
  UiRect& rect = *RectOf(*view.object);
  rect.SetSize(m_item->Size());
  m_showEntry(*view.object, entry);
  LayoutNow(rect);
}

void CarouselScroller::Fit(const Track& track) {
  Vec2 size = content->Size();
  if (std::exchange(size[m_axis], track.length) != track.length) content->SetSize(size);
}

void CarouselScroller::StayInTheMiddle(const Track& track) {
  if (track.laps == 1) return;
  const float lap = track.length / static_cast<float>(track.laps);
  const int turns = static_cast<int>(std::floor(Gone() / lap)) - 1;
  if (turns == 0) return;
  SetGone(Gone() - static_cast<float>(turns) * lap);
  for (View& view : m_views) view.slot -= turns * track.lines * m_perLine;
}

// A view whose slot isn't near any more, or a new one.
CarouselScroller::View& CarouselScroller::Take(const Slots& near) {
  const auto left = std::ranges::find_if(m_views, [&](const View& view) { return !near.Has(view.slot); });
  if (left != m_views.end()) return *left;
  return m_views.emplace_back(SceneObject::Copy(m_item->Object(), {.parent = content->Object()}));
}

// Takes the length of each view into m_longer, which moves the lines behind it. The first line in view stays where it
// is. False: all lengths were known already.
bool CarouselScroller::Measure(const Track& track) {
  if (m_perLine > 1) return false;
  const int first = FirstLine(track);
  const float into = Gone() - StartOf(first, track);
  bool hasChanged = false;
  for (const View& view : m_views) {
    if (!view.object->IsSetActive()) continue;
    const auto behind = m_longer.begin() + view.slot % track.lines + 1;
    const float longer = RectOf(*view.object)->Size()[m_axis] - m_item->Size()[m_axis];
    const float by = longer - (*behind - *std::prev(behind));
    if (std::abs(by) < 0.5f) continue;
    std::for_each(behind, m_longer.end(), [by](float& all) { all += by; });
    hasChanged = true;
  }
  if (!hasChanged) return false;
  Fit(Lay());
  SetGone(StartOf(first, Lay()) + into);
  return true;
}

void CarouselScroller::Place(const View& view, const Track& track) const {
  if (!view.object->IsSetActive()) return;
  UiRect& rect = *RectOf(*view.object);
  const Vec2 size = rect.Size();
  const float distance = StartOf(view.slot / m_perLine, track);
  rect.PlaceFromTopLeft(m_axis, isReversed ? track.length - distance - size[m_axis] : distance, size[m_axis]);
  if (m_perLine == 1) return;  // across the list the view keeps the place of the template's item
  const int across = 1 - m_axis;
  rect.PlaceFromTopLeft(across, m_padding + static_cast<float>(view.slot % m_perLine) * (size[across] + m_spacing),
                        size[across]);
}

void CarouselScroller::Tell(bool seesEnd) {
  if (std::exchange(m_target, std::nullopt) && m_scrolled) std::exchange(m_scrolled, {})();
  if (std::exchange(m_hasSwapped, false)) swapUpdate.Raise();
  const int end = seesEnd ? m_count : 0;
  if (std::exchange(m_endTold, end) != end && end > 0) swapEnd.Raise();
}

static const Registered<CarouselHorizontalScroller> registeredHorizontal;
static const Registered<CarouselVerticalScroller> registeredVertical;
static const Registered<CarouselChatScroller> registeredChat;

}  // namespace game
