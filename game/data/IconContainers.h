#pragma once
#include <vector>
#include "game/data/SerializableContainer.h"

namespace engine {
struct Sprite;
}

namespace game {

// Pictures of levels and divisions.
struct LevelIconsContainer : Asset {
  struct DivisionVisualData {
    int id = 0;
    Ref<Sprite> sprite, backGround;

    static void Fields(auto&& field) {
      using T = DivisionVisualData;
      field(Names<&T::id, &T::sprite, &T::backGround>);
    }
  };
  Ref<Sprite> levelBackgroundSprite;
  std::vector<Ref<Sprite>> levelSprites;  // the first is level 1
  std::vector<DivisionVisualData> divisionSprites;
  Ref<Sprite> GetLevelSprite(int level) const;
  const DivisionVisualData* GetDivisionData(int division) const;
  Ref<Sprite> GetDivisionSprite(int division) const;

  static void Fields(auto&& field) {
    using T = LevelIconsContainer;
    field(Names<&T::levelBackgroundSprite, &T::levelSprites, &T::divisionSprites>);
  }
};

struct AvatarContainer : Asset {
  std::vector<Ref<Sprite>> avatars;
  Ref<Sprite> At(int index) const;  // outside: none and an error line
  static void Fields(auto&& field) { field(Names<&AvatarContainer::avatars>); }
};

struct ResourceIconContainer : SerializableContainer {
  Ref<Sprite> globalExpIcon, localExpIcon, softCurrency, hardCurrency;

  static void Fields(auto&& field) {
    using T = ResourceIconContainer;
    field(Names<&T::globalExpIcon, &T::localExpIcon, &T::softCurrency, &T::hardCurrency>);
  }
};

}  // namespace game
