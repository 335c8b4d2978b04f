/*
 * Keeps the table by which a Ref learns whether its object still exists. Each Tracked object holds
 * a slot, and the table has the object's id there until it is forgotten or destroyed. Slots are
 * used again but ids are counted on, so an old Life finds a different id in its slot.
 */
#include "engine/core/Ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

namespace {

struct Slots {
  std::vector<std::uint32_t> ids{~0u};
  std::vector<std::uint32_t> free;
  // Starts at 1, because 0 marks a slot without a living object.
  std::uint32_t nextId = 1;
};

// The slots are never destroyed: objects with static storage may end after everything else.
Slots& AllSlots() {
  static Slots& slots = *new Slots;
  return slots;
}

}  // namespace

std::uint32_t* Life::s_idsBySlot = AllSlots().ids.data();

Tracked::Tracked() {
  Slots& slots = AllSlots();
  if (slots.free.empty()) {
    m_slot = static_cast<std::uint32_t>(slots.ids.size());
    slots.ids.push_back(0);
    // push_back may move the table, and Life::IsOver reads through this pointer.
    Life::s_idsBySlot = slots.ids.data();
  } else {
    // If the slot held id 7 and now gets 12, a Life with 7 is still over.
    m_slot = slots.free.back();
    slots.free.pop_back();
  }
  slots.ids[m_slot] = m_id = slots.nextId++;
}

Tracked::~Tracked() {
  Forget();
  // The slot is released here and not in Forget, since a forgotten object still owns it until it
  // is destroyed.
  AllSlots().free.push_back(m_slot);
}

void Tracked::Forget() { AllSlots().ids[m_slot] = 0; }

void ThrowNone(const std::type_info& wanted) {
  // __cxa_demangle allocates with malloc, hence std::free. It gives null on failure, and then the
  // raw name is shown.
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(wanted.name(), nullptr, nullptr, nullptr),
                                                    std::free);
  throw std::logic_error(std::string("no ") + (name ? name.get() : wanted.name()) + " there: never set, or destroyed");
}

}  // namespace engine
