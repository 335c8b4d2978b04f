#include "game/data/abilities/AbilitySkinsContainer.h"

#include "engine/render/Material.h"

namespace game {

Ref<Material> AbilitySkinsContainer::GetMaterial(bool fpv, AbilitySkinType type) const {
  const AbilitySkinsData* skin = FindBy(skinsData, type, &AbilitySkinsData::type);
  const Ref<Material> original = !skin ? nullptr : fpv ? skin->materialFpv : skin->materialTpv;
  if (!original) return nullptr;
  Material& material = CopyAsset(*original);
  material.SetKeyword(fpv ? skin->keywordFpv : skin->keywordTpv, true);
  return material;
}

static const Registered<AbilitySkinsContainer> registered;

}  // namespace game
