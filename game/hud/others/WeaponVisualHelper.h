#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/ui/Graphic.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

// The small picture of each kind of weapon. In the registry.
class WeaponVisualHelper final : public Component {
 public:
  Ref<Sprite> SmallWeaponSprite(WeaponType type) const;  // none: it has none

  void OnCreate() override;
  static void Fields(auto&& field) {
    using T = WeaponVisualHelper;
    field(Names<&T::m_mainVisualDatas, &T::m_extraVisualData, &T::m_meleeVisualData>);
  }

 private:
  struct VisualData {
    game::WeaponType weaponType = game::WeaponType::Unknown;
    Ref<Sprite> smallWeaponSprite;
  };
  std::vector<VisualData> m_mainVisualDatas;
  VisualData m_extraVisualData, m_meleeVisualData;
};

}  // namespace game
