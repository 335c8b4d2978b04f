#pragma once
#include <array>
#include <cassert>
#include <cstddef>
#include <initializer_list>

namespace engine {

// A short list that allocates nothing.
template <class T, std::size_t Most> class Few {
 public:
  Few() = default;
  Few(std::initializer_list<T> items) {
    for (const T& item : items) push_back(item);
  }
  void push_back(const T& item) {
    assert(m_size < Most);
    m_items[m_size++] = item;
  }
  std::size_t size() const { return m_size; }
  bool empty() const { return m_size == 0; }
  const T& operator[](std::size_t i) const { return m_items[i]; }
  T* begin() { return m_items.data(); }
  T* end() { return m_items.data() + m_size; }
  const T* begin() const { return m_items.data(); }
  const T* end() const { return m_items.data() + m_size; }

 private:
  std::array<T, Most> m_items{};
  std::size_t m_size = 0;
};

}  // namespace engine
