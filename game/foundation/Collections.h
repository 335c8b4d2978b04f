#pragma once
#include <limits>
#include <optional>
#include "game/foundation/Game.h"

namespace game {

// Smallest priority first; within one, first in, first out.
template <class Priority, class T> class PriorityQueue {
 public:
  void Enqueue(Priority, T);
  std::optional<T> Dequeue();
  const T* Peek() const;
  bool Contains(const T&) const;
  bool IsEmpty() const;
  int Count() const;
  void Clear();
};

// A stack that forgets its bottom once it is full. Read from the top.
template <class T> class ExtendedStack {
 public:
  explicit ExtendedStack(int maxSize = std::numeric_limits<int>::max());
  void Push(T);
  void PushOverride(T);  // in place of the top
  std::optional<T> Pop();
  const T* Peek() const;
  void Remove(const T&);
  int Count() const;
  void Clear();
  const T* begin() const;
  const T* end() const;
};

// One of them, with a chance in proportion to its weight. None: null.
template <class Range, class Weight> auto WeighedRandom(Range& range, Weight weight) -> decltype(&*range.begin());

}  // namespace game
