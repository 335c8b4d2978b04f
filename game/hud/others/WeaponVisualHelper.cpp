#include "game/hud/others/WeaponVisualHelper.h"

#include <algorithm>

#include "game/foundation/ControllersManager.h"

namespace game {

Ref<Sprite> WeaponVisualHelper::SmallWeaponSprite(WeaponType type) const {
  if (type == WeaponType::Melee) return m_meleeVisualData.smallWeaponSprite;
  if (type == WeaponType::Grenade) return m_extraVisualData.smallWeaponSprite;
  const auto data = std::ranges::find(m_mainVisualDatas, type, &VisualData::weaponType);
  return data == m_mainVisualDatas.end() ? nullptr : data->smallWeaponSprite;
}

void WeaponVisualHelper::OnCreate() { ControllersManager::Instance().AddController(this); }
static const Registered<WeaponVisualHelper> registered;

}  // namespace game
