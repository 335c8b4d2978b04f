#pragma once
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Hears of touches beside its hosts. Each event tells what was under the finger: maybe nothing.
class TouchOutsideHandler : public Component {
 public:
  Event<Ref<SceneObject>> OnPointerDown, OnPointerUp;
  Event<Ref<SceneObject>> OnPointerOutsideClick;  // it was lifted where it had landed

  void AddHost(Ref<SceneObject> host) { m_hosts.push_back(host); }
  void RemoveHost(const SceneObject& host);
  void OnFrame() override;

 private:
  bool IsInside(Ref<SceneObject> object) const;

  std::vector<Ref<SceneObject>> m_hosts;
  Vec2 m_positionDown{0};
};

}  // namespace game
