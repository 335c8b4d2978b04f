#pragma once
#include "game/foundation/Game.h"

namespace game {

// A stick pushed less far than `Max`, and further than the record before, counts as pushed as far as `Value`.
class HardModifer {
 public:
  float Max() const { return m_max; }
  float Value() const { return m_value; }
  static void Fields(auto&& field) {
    field("_max", &HardModifer::m_max);
    field("_value", &HardModifer::m_value);
  }

 private:
  float m_max = 0, m_value = 0;
};

}  // namespace game
