#include "game/gui/widgets/scrolling/CarouselVerticalScroller.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace game {

static const Registered<CarouselVerticalScroller> registered;

engine::ScrollView& CarouselVerticalScroller::Scroll() const { return *Object().Find<engine::ScrollView>(); }
float CarouselVerticalScroller::Step() const { return m_row->Size().y + m_spacing; }

void CarouselVerticalScroller::Init(int count, ShowEntry showEntry) {
  m_showEntry = std::move(showEntry);
  SetCount(count);
  Scroll().SetPosition({0, 1});
}

void CarouselVerticalScroller::SetCount(int count) {
  m_row->Object().SetActive(false);
  m_count = count;
  const Ref<UiRect> content = Scroll().content;
  content->SetSize({content->Size().x, std::max(static_cast<float>(count) * Step() - m_spacing, 0.0f)});
  for (Row& row : m_rows) row.index = -1;
}

void CarouselVerticalScroller::OnLateFrame() {
  if (!m_showEntry) return;
  constexpr int Spare = 2;  // one on each side, for what the list moves until it is drawn
  const float view = RectOf(Object())->Size().y, hidden = std::max(Scroll().content->Size().y - view, 0.0f);
  MakeRows(std::min(m_count, static_cast<int>(std::ceil(view / Step())) + 1 + Spare));

  const int seen = static_cast<int>((1 - Scroll().Position().y) * hidden / Step());
  const int first = std::clamp(seen - 1, 0, m_count - static_cast<int>(m_rows.size()));
  for (int i = first; i < first + static_cast<int>(m_rows.size()); ++i) {
    Row& row = m_rows[static_cast<std::size_t>(i) % m_rows.size()];
    if (row.index != i) Show(row, i);
  }
}

void CarouselVerticalScroller::MakeRows(int count) {
  const auto wanted = static_cast<std::size_t>(count);
  if (m_rows.size() == wanted) return;
  for (; m_rows.size() > wanted; m_rows.pop_back()) m_rows.back().object->Destroy();
  while (m_rows.size() < wanted)
    m_rows.push_back({SceneObject::Copy(m_row->Object(), {.parent = Scroll().content->Object()})});
  for (Row& row : m_rows) row.index = -1;  // another number: each gets other entries
}

void CarouselVerticalScroller::Show(Row& row, int index) {
  row.index = index;
  row.object->SetActive(true);
  RectOf(*row.object)->PlaceFromTopLeft(1, static_cast<float>(index) * Step(), m_row->Size().y);
  m_showEntry(*row.object, index);
}

}  // namespace game
