#pragma once
#include <deque>
#include <map>
#include <optional>
#include <utility>

#include "engine/core/Random.h"
#include "game/foundation/Game.h"

namespace game {

// Smallest priority first; within one, first in, first out.
template <class Priority, class T> class PriorityQueue {
 public:
  void Enqueue(Priority priority, T item) { m_queues[priority].push_back(std::move(item)); }
  std::optional<T> Dequeue() {
    if (m_queues.empty()) return std::nullopt;
    auto first = m_queues.begin();
    T item = std::move(first->second.front());
    first->second.pop_front();
    if (first->second.empty()) m_queues.erase(first);
    return item;
  }

 private:
  std::map<Priority, std::deque<T>> m_queues;  // none of them empty
};

// One of them, with a chance in proportion to its weight. None: null.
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

}  // namespace game
