#include "game/hud/death/HpOrArmorInfo.h"

#include "engine/ui/Text.h"
#include "game/foundation/tools/Format.h"

namespace game {

void HpOrArmorInfo::Initialize(int currentValue, int maxValue) {
  m_maxValue = maxValue;
  m_currentValueText->text = Format(m_format, currentValue);
  m_bar->SetFillAmount(maxValue > 0 ? static_cast<float>(currentValue) / static_cast<float>(maxValue) : 0);
}

static const Registered<HpOrArmorInfo> registered;

}  // namespace game
