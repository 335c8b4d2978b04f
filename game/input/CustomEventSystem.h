#pragma once
#include "engine/core/Event.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

struct CustomPointerData {
  Vec2 position{0}, delta{0};  // pixels
};

// Follows the first finger, wherever it is, once in each physics step. In the registry.
class CustomEventSystem : public BaseGameObject {
 public:
  Event<const CustomPointerData&> OnDrag;     // resting ones too
  Event<const CustomPointerData&> OnEndDrag;  // with its last place

  void OnCreate() override;
  void OnStep() override;

 private:
  bool m_startDrag = false;
  CustomPointerData m_currentData;
};

}  // namespace game
