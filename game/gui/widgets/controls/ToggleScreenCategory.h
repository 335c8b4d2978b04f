#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// A tab of a screen.
class ToggleScreenCategory : public Component {
 public:
  Event<bool> Changed;

  bool IsOn() const { return m_toggle->IsOn(); }
  void SetIsOn(bool on) { m_toggle->Set(on); }

  void OnEnable() override { m_toggle->changed += {this, &ToggleScreenCategory::OnStateChanged}; }
  void OnDisable() override { m_toggle->changed -= {this, &ToggleScreenCategory::OnStateChanged}; }

  static void Fields(auto&& field) { field(Names<&ToggleScreenCategory::m_toggle>); }

 protected:
  virtual void OnStateChanged(bool on) { Changed.Raise(on); }

 private:
  Ref<Toggle> m_toggle;
};

}  // namespace game
