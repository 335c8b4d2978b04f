#include "game/gui/widgets/ShopWeaponRotator.h"

#include <utility>

#include "engine/core/Device.h"

namespace game {

static const Registered<ShopWeaponRotator> registered;

float ShopWeaponRotator::CalculateRotation() {
  return std::exchange(m_dragged, 0.0f) / static_cast<float>(Device::Current().screenWidth) * 360 * m_sensitivity;
}

}  // namespace game
