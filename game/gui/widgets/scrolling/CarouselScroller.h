#pragma once
#include <functional>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// A scroll view for a list of any length. Only the entries that one sees have views, and a line at each end: as it scrolls,
// those that have left show what comes. They are copies of the item in its content, all of one size.
class CarouselScroller : public ScrollView {
 public:
  using ShowEntry = std::function<void(SceneObject& view, int index)>;

  void Init(int count, ShowEntry showEntry, int first = 0);  // begins with that entry
  virtual void SetCount(int count);                          // stays where it is, and shows all anew
  void SetItemSize(Vec2 size);                               // of all; before Init
  void ScrollTo(int index);
  int FirstSeen() const;

  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = CarouselScroller;
    ScrollView::Fields(field);
    field(Names<&T::m_item, &T::m_spacing, &T::m_padding, &T::m_perLine, &T::m_looped, &T::m_alignToCenter,
                &T::m_wholePages>);
  }

 protected:
  enum class Side { Left, Top, Bottom };
  explicit CarouselScroller(Side begin);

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
    float lead, pitch, length;  // to the first line; from one to the next; of all
    int lines;
  };
  int Axis() const { return m_begin == Side::Left ? 0 : 1; }
  float Seen() const;
  bool IsEndless() const;
  Track Lay() const;
  float Gone() const;  // what has left the view
  void SetGone(float);
  void Fit(const Track&);
  void StayInTheMiddle(const Track&);
  Slots FindNear(const Track&) const;
  void Show(int slot, const Slots& near, const Track&);
  View& Take(const Slots& near);
  void Place(const View&, const Track&) const;

  Side m_begin;
  Ref<UiRect> m_item;
  float m_spacing = 12, m_padding = 0;  // between them; before the first and behind the last
  int m_perLine = 1;
  bool m_looped = false;         // the first follows the last
  bool m_alignToCenter = false;  // few stand in the middle
  bool m_wholePages = false;     // as many in a view as fit, and none in part
  int m_count = 0;
  ShowEntry m_showEntry;
  std::vector<View> m_views;
};

struct CarouselHorizontalScroller final : CarouselScroller {
  CarouselHorizontalScroller() : CarouselScroller(Side::Left) {}
};

struct CarouselVerticalScroller final : CarouselScroller {
  CarouselVerticalScroller() : CarouselScroller(Side::Top) {}
};

// The first entry is the newest, and stands below. Who reads older ones isn't disturbed by new ones.
struct CarouselChatScroller final : CarouselScroller {
  CarouselChatScroller() : CarouselScroller(Side::Bottom) {}
  void SetCount(int count) override;
};

}  // namespace game
