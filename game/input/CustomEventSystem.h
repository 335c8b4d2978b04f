#pragma once
#include "engine/core/Event.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct CustomPointerData {
  Vec2 position{0}, delta{0};  // pixels
};

// Follows the first finger, wherever it is, once in each physics step. FindController finds it.
class CustomEventSystem : public BaseGameObject {
 public:
  Event<const CustomPointerData&> OnDrag;     // also while the finger rests
  Event<const CustomPointerData&> OnEndDrag;  // with the finger's last position

  void OnCreate() override;
  void OnStep() override;

 private:
  bool m_startDrag = false;
  CustomPointerData m_currentData;
};

}  // namespace game
