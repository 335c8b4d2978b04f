#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace engine {
class Material;
class Texture;
struct Sprite;
}  // namespace engine

namespace game {

struct WeaponList;

struct SkinData {
  enum class SkinDataType { Color, TextureSwap, Pattern, MaterialSwap };
  Ref<Sprite> previewOverride;  // the skin's picture in menus; null: its pattern or texture is shown
  SkinDataType skinType = SkinDataType::Color;
  std::string displayName, skinId;
  Color skinColor, skinColorSecondary;
  Ref<Texture> patternTexture, textureToSwap;
  Ref<Material> targetMaterial;
  float patternScale = 0, gradientStart = 0, gradientEnd = 0;

  Ref<Sprite> Picture() const;  // for menus; null: the skin has only colours

  static void Fields(auto&& field) {
    using T = SkinData;
    field(Names<&T::previewOverride>, Optional);
    field(Names<&T::skinType, &T::displayName, &T::skinId, &T::skinColor, &T::skinColorSecondary>);
    field(Names<&T::patternTexture, &T::textureToSwap, &T::targetMaterial>, Optional);
    field(Names<&T::patternScale, &T::gradientStart, &T::gradientEnd>);
  }
};

struct WeaponSkinCollection : Asset {
  std::vector<SkinData> skinsData;
  static void Fields(auto&& field) { field(Names<&WeaponSkinCollection::skinsData>); }
};

// The skins of one weapon: first those that all weapons share, then its own. Number 0 is the weapon's original look.
struct WeaponSkinContainer : Asset {
  struct SkinGradient {  // what this weapon changes in a skin
    float gradientStart = 0, gradientEnd = 1, patternScale = 10;
    Ref<Texture> textureToSwap;
    Ref<Material> materialToSwap;
    bool useCustomRemap = false;  // replaces the skin's own gradient

    static void Fields(auto&& field) {
      using T = SkinGradient;
      field(Names<&T::gradientStart, &T::gradientEnd, &T::patternScale>);
      field(Names<&T::textureToSwap, &T::materialToSwap>, Optional);
      field(Names<&T::useCustomRemap>);
    }
  };
  static constexpr std::string_view DefaultSkinId = "Default";

  std::vector<SkinData> All() const;
  std::vector<SkinGradient> SkinsUniqueData() const;  // for each skin of All(), in the same order
  std::optional<SkinData> At(int index) const;        // with this weapon's changes; beyond the list: none, logged
  static std::string GetCurrentWeaponSkin(const WeaponList& ofPlayer, int weaponId);  // "": the player doesn't own it

  Ref<WeaponSkinCollection> skinCollection, localSkinCollection;
  std::string originalMainTexturePath;
  std::string paintMainTexturePath;                   // what lies below paint and patterns
  std::vector<SkinGradient> globalSkins, localSkins;  // at the index of the skin that they change

  static void Fields(auto&& field) {
    using T = WeaponSkinContainer;
    field(Names<&T::skinCollection>);
    field(Names<&T::localSkinCollection>, Optional);
    field(Names<&T::originalMainTexturePath, &T::paintMainTexturePath, &T::globalSkins, &T::localSkins>);
  }
};

}  // namespace game
