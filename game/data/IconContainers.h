#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/data/SerializableContainer.h"
#include "game/meta/rewards/MatchReward.h"

namespace engine {
struct Sprite;
}

namespace game {

// Pictures of levels and divisions.
struct LevelIconsContainer : Asset {
  struct DivisionVisualData {
    int id = 0;
    Ref<Sprite> sprite, backGround;
  };
  Ref<Sprite> levelBackgroundSprite;
  std::vector<Ref<Sprite>> levelSprites;  // the first is level 1
  std::vector<DivisionVisualData> divisionSprites;
  Ref<Sprite> GetLevelSprite(int level) const;
  const DivisionVisualData* GetDivisionData(int division) const;
  Ref<Sprite> GetDivisionSprite(int division) const { return GetDivisionSprites(division).first; }
  std::pair<Ref<Sprite>, Ref<Sprite>> GetDivisionSprites(int division) const;  // the emblem, and the picture behind it

  static void Fields(auto&& field) {
    using T = LevelIconsContainer;
    field(Names<&T::levelBackgroundSprite, &T::levelSprites, &T::divisionSprites>);
  }
};

struct AvatarContainer : Asset {
  std::vector<Ref<Sprite>> avatars;
  Ref<Sprite> At(int index) const;  // beyond the list: null, with an error in the log
  static void Fields(auto&& field) { field(Names<&AvatarContainer::avatars>); }
};

struct UIMedalContainer : Asset {
  struct MedalInfo {
    ScoreType medalType = ScoreType::None;
    Ref<Sprite> medalSprite;
  };
  std::vector<MedalInfo> infos;
  Ref<Sprite> GetSprite(ScoreType) const;  // null: no medal is for exactly this type
  static void Fields(auto&& field) { field(Names<&UIMedalContainer::infos>); }
};

struct UpgradeIconContainer : SerializableContainer {
  struct IconByUpgradeId {
    std::string iconType;
    Ref<Sprite> upgradeSprite;
  };
  Ref<Sprite> defaultSprite;
  std::vector<IconByUpgradeId> spritesById;
  Ref<Sprite> GetByUpgradeId(std::string_view iconType) const;  // capitals don't matter; unknown: the default one

  static void Fields(auto&& field) {
    field(Names<&UpgradeIconContainer::defaultSprite, &UpgradeIconContainer::spritesById>);
  }
};

// Pictures that the server names. The asset is "icons/IconsContainer".
struct IconsContainer : Asset {
  struct IconWithId {
    std::string id;
    Ref<Sprite> icon;
  };
  std::vector<IconWithId> icons;
  Ref<Sprite> GetIconById(std::string_view id) const;  // unknown: null, with an error in the log
  static void Fields(auto&& field) { field(Names<&IconsContainer::icons>); }
};

// Pictures of the weapons.
struct WeaponsPreviewContainer : Asset {
  struct WeaponPreviewData {
    std::string ResourceName, Title;
    Ref<engine::Sprite> Sprite;      // the weapon
    Ref<engine::Sprite> SpriteName;  // picture of the weapon's title; null: it has none
  };
  std::vector<WeaponPreviewData> weaponsPrevie;
  // Null: there is no such weapon.
  static const WeaponPreviewData* Find(std::string_view resourceName);
  static const WeaponPreviewData* Find(int weaponId);
  static void Fields(auto&& field) { field(Names<&WeaponsPreviewContainer::weaponsPrevie>); }
};

struct ResourceIconContainer : SerializableContainer {
  Ref<Sprite> globalExpIcon, localExpIcon, softCurrency, hardCurrency;

  static void Fields(auto&& field) {
    using T = ResourceIconContainer;
    field(Names<&T::globalExpIcon, &T::localExpIcon, &T::softCurrency, &T::hardCurrency>);
  }
};

}  // namespace game
