#pragma once
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Tells of touches that hit none of the objects given to AddHost. Each event has the object under the finger, or null.
class TouchOutsideHandler : public Component {
 public:
  Event<Ref<SceneObject>> OnPointerDown, OnPointerUp;
  Event<Ref<SceneObject>> OnPointerOutsideClick;  // the finger was lifted where it had landed

  void AddHost(Ref<SceneObject> host) { m_hosts.push_back(host); }
  void RemoveHost(const SceneObject& host);
  void OnFrame() override;

 private:
  bool IsInside(Ref<SceneObject> object) const;

  std::vector<Ref<SceneObject>> m_hosts;
  Vec2 m_positionDown{0};
};

}  // namespace game
