#pragma once
#include <string>

#include "game/data/weapons/RenderingOffsets.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

// What the presets of all held things have: a model, its skins, and how it stands in pictures.
struct HeldPreset : IWeaponPreset {
  std::string prefabName;
  Ref<WeaponSkinContainer> skinContainer;
  game::RenderingOffsets renderingOffsets;
  Vec3 presentationPosition{0}, presentationRotation{0}, presentationScale{0};

  std::string PrefabName() const override { return prefabName; }
  Ref<WeaponSkinContainer> SkinContainer() const override { return skinContainer; }
  const game::RenderingOffsets& RenderingOffsets() const override { return renderingOffsets; }
  Ref<WeaponAbilityCollection> AbilityCollection() const override { return {}; }
  Vec3 PresentationPosition() const override { return presentationPosition; }
  Vec3 PresentationRotation() const override { return presentationRotation; }
  Vec3 PresentationScale() const override { return presentationScale; }
};

}  // namespace game
