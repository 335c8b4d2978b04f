#pragma once
#include <string>

#include "game/input/ExtendedEvents.h"

namespace game {

// The game's pointer module. What can be used in the world is touched through whatever stands before it, except the
// interface.
class CinderholtStandaloneInputModule final : public PointerModule {
 public:
  void Process() override;
  UiHit Choose(int id, const std::vector<UiHit>& hits) const override;

 private:
  void ClickOutside(PointerEvent& pointer);
  void FollowTouch();

  Ref<SceneObject> m_touchObject, m_lastClickedObject;
};

}  // namespace game
