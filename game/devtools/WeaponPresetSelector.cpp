#include "game/devtools/WeaponPresetSelector.h"

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"

namespace game {

void WeaponPresetSelector::Enable(Ref<IWeaponPreset> preset, OnClick onClick) {
  m_caption->text = preset->PrefabName();
  Object().Find<Toggle>()->changed +=
      By(this, [preset, onClick = std::move(onClick)](bool on) { onClick(on ? preset : nullptr); });
}

void WeaponPresetSelector::Select() { Object().Find<Toggle>()->SetQuietly(true); }

static const Registered<WeaponPresetSelector> registered;

}  // namespace game
