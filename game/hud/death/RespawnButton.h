#pragma once
#include <vector>

#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace engine {
class Image;
class Text;

}  // namespace engine

namespace game {

// Counts down until the player may come back, and then until that happens without a press.
class RespawnButton : public Component, public PointerClick {
 public:
  Event<> Clicked;  // also raised while it isn't interactable

  bool Interactable() const { return m_interactable; }
  void SetInteractable(bool);
  void SetSecondsLeft(int);
  void SetAutoRespawnProgress(float);  // 0 to 1; at 1 the player comes back without a press
  void ResetView();

  void OnPointerClick(PointerEvent&) override { Clicked.Raise(); }
  static void Fields(auto&& field) {
    using T = RespawnButton;
    field(Names<&T::m_autoRespawnProgressBar, &T::m_inactiveEffect, &T::m_secondsLeftText, &T::m_goText,
                &T::m_interactable>);
  }

 private:
  Ref<engine::Image> m_autoRespawnProgressBar, m_goText;
  std::vector<Ref<GreyOut>> m_inactiveEffect;
  Ref<engine::Text> m_secondsLeftText;
  bool m_interactable = true;
  int m_secondsLeft = 0;
};

}  // namespace game
