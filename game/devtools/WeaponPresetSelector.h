#pragma once
#include <functional>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/data/weapons/WeaponPreset.h"

namespace engine {
class Text;
}

namespace game {

// Beside a toggle: a weapon that a developer may choose to tune.
class WeaponPresetSelector final : public Component {
 public:
  using OnClick = std::function<void(Ref<IWeaponPreset>)>;
  void Enable(Ref<IWeaponPreset> preset, OnClick onClick);
  void Select();  // without a click

  static void Fields(auto&& field) { field(Names<&WeaponPresetSelector::m_caption>); }

 private:
  Ref<Text> m_caption;
};

}  // namespace game
