#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Toggle;
}

namespace game {

// A tab.
class ToggleScreenCategory : public Component {
 public:
  Event<bool> Changed;
  bool IsOn() const;
  void SetIsOn(bool);
  virtual void OnStateChanged(bool on);  // by whomever

  void OnEnable() override;
  void OnDisable() override;

  static void Fields(auto&& field) { field("toggle", &ToggleScreenCategory::m_toggle); }

 private:
  Ref<engine::Toggle> m_toggle;
};

}  // namespace game
