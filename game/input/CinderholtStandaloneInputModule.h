#pragma once
#include <string>

#include "game/input/ExtendedEvents.h"

namespace game {

// The game's pointer module. What can be used in the world is touched through whatever stands before it, except the
// interface.
class CinderholtStandaloneInputModule final : public PointerModule, public IExtendedInputModule {
 public:
  void Process() override;
  UiHit Choose(int id, const std::vector<UiHit>& hits) const override;

  void SetClickedObject(Ref<SceneObject> object) override { m_lastClickedObject = object; }
  void SetClickableObject(std::string name) override { m_acceptableName = std::move(name); }
  Ref<SceneObject> GetPointerCurrentRaycastObject() const override;

 private:
  bool Accepts(const SceneObject& object) const;
  void ClickOutside(PointerEvent& pointer);
  void FollowTouch();

  Ref<SceneObject> m_touchObject, m_lastClickedObject;
  std::string m_acceptableName;
};

}  // namespace game
