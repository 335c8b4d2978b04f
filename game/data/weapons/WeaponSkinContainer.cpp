#include "game/data/weapons/WeaponSkinContainer.h"

#include <algorithm>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/PlayerState.h"

namespace game {
namespace {

SkinData WithAdditionalData(SkinData skin, const WeaponSkinContainer::SkinGradient& own) {
  skin.patternScale = own.patternScale;
  if (own.textureToSwap) skin.textureToSwap = own.textureToSwap;
  if (own.materialToSwap) skin.targetMaterial = own.materialToSwap;
  if (own.useCustomRemap) {
    skin.gradientStart = own.gradientStart;
    skin.gradientEnd = own.gradientEnd;
  }
  return skin;
}

}  // namespace

Ref<Sprite> SkinData::Picture() const {
  return previewOverride ? previewOverride : Sprite::Whole(patternTexture ? patternTexture : textureToSwap);
}

std::vector<SkinData> WeaponSkinContainer::All() const {
  std::vector<SkinData> all;
  for (const Ref<WeaponSkinCollection>& collection : {skinCollection, localSkinCollection}) {
    if (collection) all.insert(all.end(), collection->skinsData.begin(), collection->skinsData.end());
  }
  return all;
}

std::vector<WeaponSkinContainer::SkinGradient> WeaponSkinContainer::SkinsUniqueData() const {
  std::vector<SkinGradient> all = globalSkins;
  all.insert(all.end(), localSkins.begin(), localSkins.end());
  return all;
}

std::optional<SkinData> WeaponSkinContainer::At(int number) const {
  const std::vector<SkinData> all = All();
  const auto index = static_cast<std::size_t>(number);
  if (all.empty()) {
    CinderLog::LogError("{0} skin data is empty", name);
    return std::nullopt;
  }
  if (index >= all.size()) {
    CinderLog::LogError("{0}: skin {1} must be in [0; {2}]", name, number, static_cast<int>(all.size()) - 1);
    return std::nullopt;
  }
  if (index == 0) return all.front();
  const std::vector<SkinGradient> changes = SkinsUniqueData();
  return index < changes.size() ? WithAdditionalData(all[index], changes[index]) : all[index];
}

std::string WeaponSkinContainer::GetCurrentWeaponSkin(const WeaponList& ofPlayer, int weaponId) {
  const WeaponList::Weapon* weapon = ofPlayer.GetWeaponById(weaponId);
  return weapon ? weapon->Skin : "";
}

static const Registered<WeaponSkinCollection> collection;
static const Registered<WeaponSkinContainer> container;

}  // namespace game
