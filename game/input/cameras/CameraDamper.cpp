#include "game/input/cameras/CameraDamper.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"

namespace game {

float ShareOfFrame(float share) { return 1 - std::pow(1 - std::clamp(share, 0.0f, 1.0f), Clock::FrameTime() * 60); }

void CameraDamper::Initialize(Ref<SceneObject> target) {
  m_target = target;
  SwitchMode(m_selectedMode);
}

void CameraDamper::SwitchMode(DampingMode mode) {
  m_currentMode = mode;
  m_queue.clear();
  m_lastPosition = m_target ? m_target->Position() : Vec3(0);
  m_offset = Vec3(0);
}

Vec3 CameraDamper::CalculateOffset() {
  if (!m_target) return Vec3(0);
  if (m_currentMode == DampingMode::Spring) {
    const Vec3 moved = m_target->Position() - m_lastPosition;
    for (int axis = 0; axis < 3; ++axis) m_offset[axis] = Spring(moved[axis], m_offset[axis]);
    m_lastPosition = m_target->Position();
  } else {
    m_offset = Follow();
  }
  return m_offset * Vec3(m_horizontalWeight, m_verticalWeight, m_horizontalWeight);
}

Vec3 CameraDamper::Follow() {
  const double now = Clock::Now();
  const auto isOld = [&](const PosAndTime& sample) { return sample.time + m_delay < now; };
  m_queue.push_back({m_target->Position(), now});
  if (isOld(m_queue.front())) {
    Vec3 followed = m_queue.front().position;
    while (m_queue.size() > 1 && isOld(m_queue[0])) {
      followed = (m_queue[0].position + m_queue[1].position) * 0.5f;
      m_queue.pop_front();
    }
    const float share = static_cast<float>(now - m_queue.front().time) / m_lerpTime;
    m_lastPosition = Lerp(m_lastPosition, followed, ShareOfFrame(share));
  }
  return m_lastPosition - m_target->Position();
}

float CameraDamper::Spring(float moved, float offset) const {
  if (std::abs(offset) > m_springLength) offset = m_springLength;
  const bool isSameWay = (offset >= 0) == (moved >= 0);
  const float rate = (1 - m_springRoughness) * (m_springLength - std::abs(offset)) / m_springLength *
                     m_springSpeedMultiplier * (isSameWay ? 0.1f : 1.0f);
  constexpr float Still = 0.001f;
  return offset - Clock::FrameTime() * (std::abs(moved) < Still ? offset : moved) * rate;
}

static const Registered<CameraDamper> registered;

}  // namespace game
