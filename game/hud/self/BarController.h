#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Text;
}

namespace game {

// Shows two numbers: a value and its maximum.
class BarController final : public Component {
 public:
  struct Pulse {
    float maxSizeMulty = 1.4f;
    float holdOnTime = 0.1f;    // seconds at full size
    float processTime = 0.12f;  // seconds to grow, and as many to shrink
    Color newColor;
  };
  void SetCurrent(int);
  void SetMax(int);
  void ResizeAnimation(const Pulse&);  // makes the value, not the maximum, grow and shrink once
  bool IsAnimationInProcess() const { return m_left > 0; }

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&BarController::m_labelCurrent, &BarController::m_labelMax>); }

 private:
  Ref<Text> m_labelCurrent, m_labelMax;
  Color m_labelCurrentStartColor;
  Pulse m_pulse;
  float m_left = 0;  // seconds until the pulse ends
};

}  // namespace game
