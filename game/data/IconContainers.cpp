#include "game/data/IconContainers.h"

#include <algorithm>

#include "engine/core/PlainText.h"
#include "engine/ui/Graphic.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

Ref<Sprite> LevelIconsContainer::GetLevelSprite(int level) const {
  const bool isThere = level > 0 && level <= static_cast<int>(levelSprites.size());
  return isThere ? levelSprites[static_cast<std::size_t>(level - 1)] : nullptr;
}

const LevelIconsContainer::DivisionVisualData* LevelIconsContainer::GetDivisionData(int division) const {
  return FindBy(divisionSprites, division, &DivisionVisualData::id);
}

std::pair<Ref<Sprite>, Ref<Sprite>> LevelIconsContainer::GetDivisionSprites(int division) const {
  const DivisionVisualData* data = GetDivisionData(division);
  return data ? std::pair(data->sprite, data->backGround) : std::pair<Ref<Sprite>, Ref<Sprite>>();
}

Ref<Sprite> AvatarContainer::At(int index) const {
  if (index >= 0 && index < static_cast<int>(avatars.size())) return avatars[static_cast<std::size_t>(index)];
  CinderLog::LogError("index out  must be [0; {0}], but it is {1}", static_cast<int>(avatars.size()) - 1, index);
  return nullptr;
}

Ref<Sprite> UIMedalContainer::GetSprite(ScoreType type) const {
  const MedalInfo* found = FindBy(infos, type, &MedalInfo::medalType);
  return found ? found->medalSprite : nullptr;
}

Ref<Sprite> UpgradeIconContainer::GetByUpgradeId(std::string_view iconType) const {
  const std::string wanted = ToLower(iconType);
  for (const IconByUpgradeId& icon : spritesById) {
    if (icon.upgradeSprite && ToLower(icon.iconType) == wanted) return icon.upgradeSprite;
  }
  return defaultSprite;
}

Ref<Sprite> IconsContainer::GetIconById(std::string_view id) const {
  if (const IconWithId* found = FindBy(icons, id, &IconWithId::id)) return found->icon;
  CinderLog::LogError("Unable to find icon with id: {0}", IsBlank(id) ? "null" : id);
  return nullptr;
}

const WeaponsPreviewContainer::WeaponPreviewData* WeaponsPreviewContainer::Find(std::string_view resourceName) {
  const auto all = Resources::Load<WeaponsPreviewContainer>("Weapons/WeaponsPreviewPreset/WeaponsPreviewPreset");
  return all ? FindBy(all->weaponsPrevie, resourceName, &WeaponPreviewData::ResourceName) : nullptr;
}

const WeaponsPreviewContainer::WeaponPreviewData* WeaponsPreviewContainer::Find(int weaponId) {
  const ServerWeaponContainer* weapon = WeaponConfigs().Find(weaponId);
  return weapon ? Find(weapon->ResourceName()) : nullptr;
}

static const Registered<IconsContainer> icons;
static const Registered<WeaponsPreviewContainer> weapons;
static const Registered<LevelIconsContainer> levels;
static const Registered<AvatarContainer> avatars;
static const Registered<UIMedalContainer> medals;
static const Registered<UpgradeIconContainer> upgrades;
static const Registered<ResourceIconContainer> resources;

}  // namespace game
