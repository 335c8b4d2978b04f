#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

class Joystick;

// Lets a keyboard play: W, A, S and D are a finger on the stick.
class KeyFingers : public Component {
 public:
  static Vec2 Way();  // where the keys push, right and ahead; of length 1 or 0
  void OnFrame() override;

 private:
  void Land();
  void Push(Vec2 way);

  Ref<Joystick> m_stick;
  bool m_isDown = false;
  Vec2 m_finger{0};
};

}  // namespace game
