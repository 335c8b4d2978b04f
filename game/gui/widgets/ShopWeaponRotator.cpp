#include "game/gui/widgets/ShopWeaponRotator.h"

#include "engine/core/Device.h"

namespace game {

float ShopWeaponRotator::CalculateRotation() {
  return std::exchange(m_dragged, 0.0f) / static_cast<float>(Device::Current().screenWidth) * 360 * m_sensitivity;
}

static const Registered<ShopWeaponRotator> registered;

}  // namespace game
