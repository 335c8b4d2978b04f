#pragma once
#include <deque>

#include "game/gui/widgets/scrolling/CarouselScroller.h"

namespace game {

// The entries that a scroller shows.
template <class T, class List = std::vector<T>> class Carousel {
 public:
  using ShowEntry = std::function<void(SceneObject& view, const T& entry)>;

  Carousel(CarouselScroller& scroller, ShowEntry showEntry) : m_scroller(scroller), m_showEntry(std::move(showEntry)) {}

  void Init(List data, std::size_t first = 0) {  // begins with entry `first` in view
    m_data = std::move(data);
    m_scroller->Init(
        Count(), [this](SceneObject& view, int index) { m_showEntry(view, m_data[static_cast<std::size_t>(index)]); },
        static_cast<int>(first));
  }
  void Replace(List data) {  // the list stays where it is scrolled to
    m_data = std::move(data);
    UpdateCurrentItems();
  }
  void ReplaceData(std::size_t index, T entry) {
    m_data[index] = std::move(entry);
    UpdateItem(index);
  }
  void UpdateCurrentItems() { m_scroller->SetCount(Count()); }  // shows all entries anew
  void UpdateItem(std::size_t index) { m_scroller->UpdateItem(static_cast<int>(index)); }
  void ScrollTo(std::size_t index, std::function<void()> then = {}) {
    m_scroller->ScrollTo(static_cast<int>(index), std::move(then));
  }
  std::size_t GetFirstIndex() const { return static_cast<std::size_t>(m_scroller->FirstSeen()); }

  const List& Data() const { return m_data; }
  CarouselScroller& Scroller() const { return *m_scroller; }

 protected:
  int Count() const { return static_cast<int>(m_data.size()); }
  List m_data;

 private:
  Ref<CarouselScroller> m_scroller;
  ShowEntry m_showEntry;
};

// A Carousel of messages. The newest is the first entry.
template <class T> class ChatCarousel : public Carousel<T, std::deque<T>> {
 public:
  using Carousel<T, std::deque<T>>::Carousel;

  void InsertNewMessage(T message) {
    this->m_data.push_front(std::move(message));
    this->Scroller().Insert(1);
  }
  void UpdateDataHistory(std::deque<T> messages) { this->Replace(std::move(messages)); }
};

}  // namespace game
