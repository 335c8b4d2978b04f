#pragma once
#include <unordered_map>

#include "engine/assets/Record.h"

namespace engine {

// Copies objects of described types. References from one copied object to another lead to the copies.
class Copier {
 public:
  // Before the first value that may refer to it.
  void Add(const Tracked& original, Tracked& copy) { m_copies.emplace(&original, &copy); }
  // Registered fields and what documents bound; not listeners added by code.
  void CopyFields(const Tracked& original, Tracked& copy, const TypeInfo& type) const {
    CopyValue(dynamic_cast<void*>(&copy), dynamic_cast<const void*>(&original), type);
  }

 private:
  void CopyValue(void* to, const void* from, const TypeInfo& type) const;
  void CopyItems(void* to, const void* from, const TypeInfo& type) const;
  void CopyListeners(void* to, const void* from, const TypeInfo& type) const;
  void Redirect(void* value, const TypeInfo& type) const;
  Tracked* CopyOf(Tracked* object) const;

  std::unordered_map<const Tracked*, Tracked*> m_copies;
};

}  // namespace engine
