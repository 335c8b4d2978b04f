#pragma once
#include <deque>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// The part of its remaining way that a camera goes in this frame, if it goes `share` of it in each 60th of a second.
float ShareOfFrame(float share);

// Lets a camera lag behind what it follows.
class CameraDamper : public BaseGameObject {
 public:
  enum class DampingMode { Interpolation, Spring };

  void Initialize(Ref<SceneObject> target);
  void SwitchMode(DampingMode mode);
  Vec3 CalculateOffset();  // call it once a frame; 0 before Initialize

  static void Fields(auto&& field) {
    using T = CameraDamper;
    field(Names<&T::m_selectedMode, &T::m_verticalWeight, &T::m_horizontalWeight, &T::m_delay, &T::m_lerpTime,
                &T::m_springRoughness, &T::m_springLength, &T::m_springSpeedMultiplier>);
  }

 private:
  struct PosAndTime {
    Vec3 position;
    double time;
  };
  Vec3 Follow();
  float Spring(float moved, float offset) const;

  DampingMode m_selectedMode = DampingMode::Interpolation;
  float m_verticalWeight = 1, m_horizontalWeight = 0.3f;
  float m_delay = 0.1f, m_lerpTime = 1;  // seconds
  float m_springRoughness = 0.4f, m_springLength = 0.5f, m_springSpeedMultiplier = 100;

  DampingMode m_currentMode = DampingMode::Interpolation;
  Ref<SceneObject> m_target;
  std::deque<PosAndTime> m_queue;  // oldest first
  Vec3 m_lastPosition{0}, m_offset{0};
};

}  // namespace game
