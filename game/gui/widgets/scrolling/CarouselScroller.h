#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// A scroll view for a list of any length. Only the entries that one sees have views, and a line at each end: as it scrolls,
// those that have left show what comes. They are copies of the item in its content, and where each has a line of its own it
// may have its own length, too: with an item that fits its content.
class CarouselScroller : public ScrollView {
 public:
  using ShowEntry = std::function<void(SceneObject& view, int index)>;
  bool isReversed = false;  // begins at the right, or below
  Event<> swapUpdate;       // other entries have views
  Event<> swapEnd;          // the last one has: there may be more to fetch

  void Init(int count, ShowEntry showEntry, int first = 0);  // begins with that entry
  void SetCount(int count);                                  // stays where it is, and shows all anew
  void Insert(int count);       // new ones before the first. Who has scrolled away from it sees no change
  void UpdateItem(int index);   // shows that one anew
  void SetItemSize(Vec2 size);  // of all; before Init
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
  // Places for entries, from the list's beginning on. An endless list has several for each.
  struct Slots {
    int first, end;
    bool Has(int slot) const { return slot >= first && slot < end; }
  };
  struct View {
    Ref<SceneObject> object;
    int slot = -1;
    bool isStale = true;
  };
  // In canvas units from where the list begins.
  struct Track {
    float lead;    // to the first line
    float pitch;   // from one line to the next, if both are as long as the item
    float length;  // of the whole list
    int lines;
    int laps = 1;  // an endless list has several, and always stands in the middle one
  };
  float Seen() const;
  bool IsEndless() const;
  Track Lay() const;
  float StartOf(int line, const Track&) const;
  int LinesBefore(float distance, const Track&) const;
  int FirstLine(const Track&) const;  // of which something is seen
  bool BeginsHigh() const;
  float Gone() const;  // what has left the view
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
  float m_spacing = 12, m_padding = 0;  // between them; before the first and behind the last
  int m_perLine = 1;
  bool m_looped = false;         // the first follows the last
  bool m_alignToCenter = false;  // few stand in the middle
  bool m_wholePages = false;     // as many in a view as fit, and none in part
  int m_count = 0;
  ShowEntry m_showEntry;
  std::vector<View> m_views;
  std::vector<float> m_longer{0};  // for each line, and the end: by how much those before it are longer than the item

  std::optional<int> m_target;  // the line to go to, until all that is seen there has its length
  std::function<void()> m_scrolled;
  std::optional<float> m_savedPosition;
  bool m_resetSavedPositionOnDrag = false, m_hasSwapped = false;
  int m_endTold = 0;  // how many entries there were when swapEnd was last raised
};

struct CarouselHorizontalScroller final : CarouselScroller {
  CarouselHorizontalScroller() : CarouselScroller(0) {}
};

struct CarouselVerticalScroller final : CarouselScroller {
  CarouselVerticalScroller() : CarouselScroller(1) {}
};

// The first entry is the newest, and stands below.
struct CarouselChatScroller final : CarouselScroller {
  CarouselChatScroller() : CarouselScroller(1) { isReversed = true; }
};

}  // namespace game
