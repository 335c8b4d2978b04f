#include "game/gui/widgets/ToggleScreenCategory.h"

#include "engine/ui/Widgets.h"

namespace game {

bool ToggleScreenCategory::IsOn() const { return m_toggle->IsOn(); }
void ToggleScreenCategory::SetIsOn(bool on) { m_toggle->Set(on); }
void ToggleScreenCategory::OnStateChanged(bool on) { Changed.Raise(on); }

void ToggleScreenCategory::OnEnable() { m_toggle->changed += {this, &ToggleScreenCategory::OnStateChanged}; }
void ToggleScreenCategory::OnDisable() { m_toggle->changed -= {this, &ToggleScreenCategory::OnStateChanged}; }

static const Registered<ToggleScreenCategory> registeredCategory;

}  // namespace game
