// Weapon skins on the models of weapons.
#include <algorithm>

#include "engine/render/Material.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Collections.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {
namespace {

using SkinType = SkinData::SkinDataType;

// An unknown or empty id gives 0: the weapon without paint.
int IndexOf(std::string_view skinId, const std::vector<SkinData>& skins) {
  return skinId.empty() ? 0
                        : FirstIndexOf(
                              skins, [&](const SkinData& skin) { return skin.skinId == skinId; }, 0);
}

Ref<Texture> LoadTexture(const std::string& path) {
  return path.empty() ? nullptr : TheGame::ioc().getClass<IResourceManager>()->GetResource<Texture>(path);
}

void RemovePaint(RendererManager& renderer) {
  renderer.DisableOverrideMaterials();
  for (const std::string_view keyword : {ShaderKeywords::PAINT, ShaderKeywords::PATTERN}) {
    renderer.DisableKeyword(keyword);
  }
}

void Paint(RendererManager& renderer, const SkinData& skin) {
  if (skin.skinType == SkinType::MaterialSwap) {
    renderer.SetOverrideMaterials({skin.targetMaterial});
  } else if (skin.skinType == SkinType::Pattern) {
    renderer.EnableKeyword(ShaderKeywords::PATTERN);
    renderer.SetTexture("_Pattern", skin.patternTexture);
    renderer.SetVector("_Pattern_ST", {skin.patternScale, skin.patternScale, 0, 0});
  } else if (skin.skinType == SkinType::Color) {
    renderer.EnableKeyword(ShaderKeywords::PAINT);
    renderer.SetColor("_PaintColor1", skin.skinColor);
    renderer.SetColor("_PaintColor2", skin.skinColorSecondary);
    renderer.SetFloat("_PaintRemapA", skin.gradientStart);
    renderer.SetFloat("_PaintRemapB", skin.gradientEnd);
  }
}

// Whether the part and its parents up to the weapon are switched on. The weapon itself may be hidden.
bool IsShownOn(const SceneObject& weapon, const SceneObject& part) {
  return &part == &weapon || (part.IsSetActive() && IsShownOn(weapon, *part.Parent()));
}

}  // namespace

void TryPaintWeaponGameObject(Ref<WeaponSkinContainer> skins, SceneObject& weapon, std::string_view skinId) {
  if (!skins) return;
  const std::vector<SkinData> all = skins->All();
  if (all.empty()) return CinderLog::LogError("{0} doesn't have any skins", skins->name);
  const int index = IndexOf(skinId, all);
  const SkinData skin = skins->At(index).value();
  const Ref<Texture> albedo = index == 0                               ? LoadTexture(skins->originalMainTexturePath)
                              : skin.skinType == SkinType::TextureSwap ? skin.textureToSwap
                                                                       : LoadTexture(skins->paintMainTexturePath);
  for (const Ref<RendererManager>& renderer : weapon.FindAllInChildren<RendererManager>(Which::All)) {
    if (renderer->IgnoreSkinning() || !IsShownOn(weapon, renderer->Object())) continue;
    RemovePaint(*renderer);
    renderer->SetTexture("_AlbedoSkinMap", albedo);
    if (index != 0) Paint(*renderer, skin);
  }
}

}  // namespace game
