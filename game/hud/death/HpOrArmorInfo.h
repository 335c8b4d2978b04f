#pragma once
#include <string>

#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace engine {
class Text;
}

namespace game {

// Shows how much health or armour somebody has left, with a bar.
class HpOrArmorInfo final : public Component {
 public:
  void Initialize(int currentValue, int maxValue);
  void SetCurrentValue(int currentValue) { Initialize(currentValue, m_maxValue); }

  static void Fields(auto&& field) {
    field(Names<&HpOrArmorInfo::m_currentValueText, &HpOrArmorInfo::m_format, &HpOrArmorInfo::m_bar>);
  }

 private:
  Ref<engine::Text> m_currentValueText;
  std::string m_format = "{0}";
  Ref<engine::Image> m_bar;
  int m_maxValue = 0;
};

}  // namespace game
