#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// A scroll view for a list of any length. Only the entries in view, and a line more at each end, have views: as the
// list scrolls, views that have left show the entries that come. Views are copies of the template's item. If the
// item fits its size to its content, and each line has only one entry, views may differ in length.
class CarouselScroller : public ScrollView {
 public:
  using ShowEntry = std::function<void(SceneObject& view, int index)>;
  bool isReversed = false;  // the list begins at the right, or at the bottom
  Event<> swapUpdate;       // views show other entries than before
  Event<> swapEnd;          // the last entry has a view: time to fetch more

  void Init(int count, ShowEntry showEntry, int first = 0);  // begins with entry `first` in view
  void SetCount(int count);                                  // shows all entries anew, without scrolling
  void Insert(int count);       // adds entries at the beginning; a scrolled list goes on showing the same entries
  void UpdateItem(int index);   // shows that entry anew
  void SetItemSize(Vec2 size);  // of all entries; call it before Init
  void ScrollTo(int index, std::function<void()> then = {});
  int FirstSeen() const;

  void SavePosition(bool resetSavedPositionOnDrag = false);
  void RestorePosition(bool clearAfter = true);  // does nothing if none was saved

  void OnDrag(PointerEvent& pointer) override;
  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = CarouselScroller;
    ScrollView::Fields(field);
    field(Names<&T::m_item, &T::m_spacing, &T::m_padding, &T::m_perLine, &T::m_looped, &T::m_alignToCenter,
                &T::m_wholePages, &T::isReversed>);
  }

 protected:
  explicit CarouselScroller(int axis);

 private:
  // A range of places, counted from the list's beginning. An endless list has several places for each entry.
  struct Slots {
    int first, end;
    bool Has(int slot) const { return slot >= first && slot < end; }
  };
  struct View {
    Ref<SceneObject> object;
    int slot = -1;
    bool isStale = true;
  };
  // How the list is laid out, in canvas units.
  struct Track {
    float lead;    // from the list's beginning to the first line
    float pitch;   // from one line to the next; m_longer adds what longer views take
    float length;  // of the whole list
    int lines;
    int laps = 1;  // an endless list has its lines 3 times in a row, and jumps back when it leaves the middle ones
  };
  float Seen() const;
  bool IsEndless() const;
  Track Lay() const;
  float StartOf(int line, const Track&) const;
  int LinesBefore(float distance, const Track&) const;
  int FirstLine(const Track&) const;  // the first line in view
  bool BeginsHigh() const;
  float Gone() const;  // how much of the list has scrolled out of view
  void SetGone(float);
  void GoTo(int line);
  void Fit(const Track&);
  void StayInTheMiddle(const Track&);
  Slots FindNear(const Track&) const;
  void Show(int slot, const Slots& near, const Track&);
  View& Take(const Slots& near);
  bool Measure(const Track&);
  void Place(const View&, const Track&) const;
  void Tell(bool seesEnd);

  int m_axis;  // 0: x, 1: y
  Ref<UiRect> m_item;
  float m_spacing = 12;  // between entries
  float m_padding = 0;   // at both ends of the list
  int m_perLine = 1;
  bool m_looped = false;         // after the last entry comes the first
  bool m_alignToCenter = false;  // a list that is shorter than the view stands in its middle
  bool m_wholePages = false;     // scrolls by pages, which show no entry in part
  int m_count = 0;
  ShowEntry m_showEntry;
  std::vector<View> m_views;
  // m_longer[n]: how much longer the first n lines are than n copies of the template's item.
  std::vector<float> m_longer{0};

  std::optional<int> m_target;  // the line to scroll to; kept until all lines in view have been measured
  std::function<void()> m_scrolled;
  std::optional<float> m_savedPosition;
  bool m_resetSavedPositionOnDrag = false, m_hasSwapped = false;
  int m_endTold = 0;  // m_count when swapEnd was raised, so that it is raised once; 0: the last entry has no view
};

struct CarouselHorizontalScroller final : CarouselScroller {
  CarouselHorizontalScroller() : CarouselScroller(0) {}
};

struct CarouselVerticalScroller final : CarouselScroller {
  CarouselVerticalScroller() : CarouselScroller(1) {}
};

// For messages: the first entry is the newest, and stands at the bottom.
struct CarouselChatScroller final : CarouselScroller {
  CarouselChatScroller() : CarouselScroller(1) { isReversed = true; }
};

}  // namespace game
