#pragma once
#include <algorithm>
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Random.h"
#include "game/foundation/Game.h"

namespace game {

// Smallest priority first; items of the same priority come out in the order in which they were put in.
template <class Priority, class T> class PriorityQueue {
 public:
  void Enqueue(Priority priority, T item) { m_queues[priority].push_back(std::move(item)); }
  std::optional<T> Dequeue() {
    if (IsEmpty()) return std::nullopt;
    auto first = m_queues.begin();
    T item = std::move(first->second.front());
    first->second.pop_front();
    if (first->second.empty()) m_queues.erase(first);
    return item;
  }
  const T* Peek() const { return IsEmpty() ? nullptr : &m_queues.begin()->second.front(); }
  bool Contains(const T& item) const {
    return std::ranges::any_of(m_queues, [&](const auto& entry) { return std::ranges::count(entry.second, item) > 0; });
  }
  bool IsEmpty() const { return m_queues.empty(); }
  int Count() const {
    std::size_t count = 0;
    for (const auto& [priority, queue] : m_queues) count += queue.size();
    return static_cast<int>(count);
  }
  void Clear() { m_queues.clear(); }

 private:
  std::map<Priority, std::deque<T>> m_queues;  // none of them empty
};

// A stack that forgets its bottom once it is full. Read from the top.
template <class T> class ExtendedStack {
 public:
  explicit ExtendedStack(int maxSize = std::numeric_limits<int>::max()) : m_maxSize(maxSize) {}
  void Push(T item) {
    m_items.insert(m_items.begin(), std::move(item));
    if (Count() > m_maxSize) m_items.pop_back();
  }
  void Add(T item) {  // puts the item below the bottom; a full stack loses its top
    m_items.push_back(std::move(item));
    if (Count() > m_maxSize) m_items.erase(m_items.begin());
  }
  void PushOverride(T item) {  // replaces the top
    Pop();
    Push(std::move(item));
  }
  std::optional<T> Pop() {
    if (m_items.empty()) return std::nullopt;
    T top = std::move(m_items.front());
    m_items.erase(m_items.begin());
    return top;
  }
  const T* Peek() const { return m_items.empty() ? nullptr : &m_items.front(); }
  void Remove(const T& item) {  // of equal items only the one nearest to the top
    auto found = std::ranges::find(m_items, item);
    if (found != m_items.end()) m_items.erase(found);
  }
  void RemoweAll(const std::function<bool(const T&)>& isMeant) {  // null: removes all
    std::erase_if(m_items, [&](const T& item) { return !isMeant || isMeant(item); });
  }
  int Count() const { return static_cast<int>(m_items.size()); }
  void Clear() { m_items.clear(); }
  const T* begin() const { return m_items.data(); }
  const T* end() const { return m_items.data() + m_items.size(); }

 private:
  int m_maxSize;
  std::vector<T> m_items;
};

// A stack that also lets go of items below its top. Read from the top.
template <class T> class RemovableStack {
 public:
  Event<const T&, bool> Changed;  // the item; true: it has come, false: it has gone

  void Push(T item, bool isUnique = false) {  // a null item isn't pushed
    if (item == nullptr) return;
    if (isUnique) Remove(item);
    m_items.insert(m_items.begin(), item);
    Changed.Raise(item, true);
  }
  void Remove(T item) {  // wherever it is
    if (std::erase(m_items, item) > 0) Changed.Raise(item, false);
  }
  std::optional<T> Pop() {  // takes out everything that equals the top
    if (m_items.empty()) return std::nullopt;
    const T top = m_items.front();
    Remove(top);
    return top;
  }
  void Dispose() {  // without telling listeners, who are forgotten, too
    m_items.clear();
    Changed.Clear();
  }
  const T* begin() const { return m_items.data(); }
  const T* end() const { return m_items.data() + m_items.size(); }

 private:
  std::vector<T> m_items;
};

// A random element; the larger its weight, the more likely. An empty range: null.
template <class Range, class Weight> auto WeighedRandom(Range& range, Weight weight) -> decltype(&*range.begin()) {
  float total = 0;
  for (const auto& item : range) total += weight(item);
  const float drawn = Random::Shared().Between(0, total);
  float sum = 0;
  for (auto& item : range) {
    sum += weight(item);
    if (drawn <= sum) return &item;
  }
  return nullptr;
}

// The item with the largest or smallest value; of equal ones the last. An empty range: null.
template <class Range, class Value> auto MaxBy(Range& range, Value value) -> decltype(&*range.begin()) {
  decltype(&*range.begin()) best = nullptr;
  for (auto& item : range)
    if (!best || !(std::invoke(value, *best) > std::invoke(value, item))) best = &item;
  return best;
}
template <class Range, class Value> auto MinBy(Range& range, Value value) -> decltype(&*range.begin()) {
  decltype(&*range.begin()) best = nullptr;
  for (auto& item : range)
    if (!best || !(std::invoke(value, *best) < std::invoke(value, item))) best = &item;
  return best;
}

// Whether all have the same value; true for an empty range.
template <class Range, class Value = std::identity> bool Same(const Range& range, Value value = {}) {
  return std::ranges::adjacent_find(range, std::ranges::not_equal_to(), value) == std::ranges::end(range);
}

// The first that fits, else the last. An empty range: null.
template <class Range, class Fits> auto FirstOrAny(Range& range, Fits fits) -> decltype(&*range.begin()) {
  decltype(&*range.begin()) last = nullptr;
  for (auto& item : range) {
    last = &item;
    if (fits(item)) break;
  }
  return last;
}

// The index of the first that fits, or `otherwise`. Null pointers never fit.
template <class Range, class Fits> int FirstIndexOf(const Range& range, Fits fits, int otherwise) {
  for (int index = 0; const auto& item : range) {
    if constexpr (requires { item == nullptr; }) {
      if (item != nullptr && fits(item)) return index;
    } else {
      if (fits(item)) return index;
    }
    ++index;
  }
  return otherwise;
}

// The index of the `count`th `wanted`, counted from the end of the text; -1: it has fewer.
inline int lastIndexOf(std::string_view text, char wanted, int count) {
  for (std::size_t end = text.size(); end-- > 0;)
    if (text[end] == wanted && --count == 0) return static_cast<int>(end);
  return -1;
}

// The index after `current`, or before it, in a ring of `count`.
constexpr std::size_t loopedIndex(std::size_t current, std::size_t count, bool next) {
  return count < 2 ? current : (current + (next ? 1 : count - 1)) % count;
}

}  // namespace game
