#pragma once
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class UiRect;
}

namespace game {

// Moves its content with the finger and lets it run on. Row or column by its derived class in the template.
class CarouselScroller : public Component {
 public:
  enum class MovementType { Unrestricted, Elastic, Clamped };
  MovementType movement = MovementType::Elastic;
  bool looped = false, locked = false;
  float scrollSensitivity = 1;
  Event<Vec2> ValueChangedEvent;  // 0..1 along each axis

  Vec2 normalizedPosition() const;
  void SetNormalizedPosition(Vec2);
  void ScrollTo(UiRect& child, Delegate<> done = {});  // at the end of this frame
  void StopMovement();
  void SavePosition(bool resetSavedPositionOnDrag);
  void RestorePosition(bool clearAfter);
  Ref<UiRect> Content() const;
  Ref<UiRect> ViewRect() const;
};

}  // namespace game
