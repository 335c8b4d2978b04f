#pragma once
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

// Of several components of a kind the one enabled last counts, and the one before it again once that is off.
template <class T> class LastEnabled {
 public:
  void Add(T& component) { m_enabled.push_back(component); }
  void Remove(T& component) { std::erase(m_enabled, Ref<T>(component)); }
  Ref<T> Current() const { return m_enabled.empty() ? nullptr : m_enabled.back(); }

 private:
  std::vector<Ref<T>> m_enabled;
};

}  // namespace engine
