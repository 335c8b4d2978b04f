#pragma once
#include <functional>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/data/weapons/WeaponPreset.h"

namespace engine {
class Text;
}

namespace game {

// Stands beside a toggle by which a developer chooses a weapon to tune.
class WeaponPresetSelector final : public Component {
 public:
  using OnClick = std::function<void(Ref<IWeaponPreset>)>;
  void Enable(Ref<IWeaponPreset> preset, OnClick onClick);
  void Select();  // shows the weapon as chosen, without calling `onClick`

  static void Fields(auto&& field) { field(Names<&WeaponPresetSelector::m_caption>); }

 private:
  Ref<Text> m_caption;
};

}  // namespace game
