#include "game/weapons/guns/TracerController.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "game/foundation/pools/ObjectPool.h"

namespace game {
namespace {

float Varied(float value, float share) { return value * (1 + Random::Shared().Between(-share, share)); }

}  // namespace

// Each copy in the pool gets its own speed, length and wobble, and keeps them.
void TracerController::OnCreate() {
  initialSpeed = Varied(initialSpeed, speedVariationSpread);
  lenght = Varied(lenght, lenghtVariationSpread);
  m_noise = Random::Shared().Between(0, 10);
  m_colors = lineRenderer->colors;
  m_width = lineRenderer->width;
  lineRenderer->points.resize(static_cast<std::size_t>(std::max(2, lineSegments)));
}

void TracerController::Show(Ref<SceneObject> prefab, const TracerInfo& info) {
  if (prefab) ObjectPool::Spawn(*prefab).Find<TracerController>()->Init(info);
}

void TracerController::Init(const TracerInfo& info) {
  m_lifetime = Varied(timeLiveTracer, timeLiveVariationSpread);
  m_endTime = Clock::Now() + m_lifetime;
  m_direction = Normalized(info.To - info.From);
  m_distance = glm::distance(info.From, info.To);
  m_start = info.From + m_direction * spreadAtStartLength;
  m_travelled = 0;
  m_isStarted = true;
  OnFrame();
}

void TracerController::OnFrame() {
  if (!m_isStarted) return;
  const auto remaining = static_cast<float>(m_endTime - Clock::Now());
  if (remaining <= 0) {
    m_isStarted = false;
    return ObjectPool::Recycle(Object());
  }
  m_travelled += initialSpeed * Clock::FrameTime();
  const Vec3 head = m_start + m_direction * std::min(m_distance, m_travelled);
  const Vec3 tail = m_start + m_direction * std::clamp(m_travelled - lenght, 0.0f, m_distance);
  std::vector<Vec3>& points = lineRenderer->points;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Vec3 point = Lerp(tail, head, static_cast<float>(i) / static_cast<float>(points.size() - 1));
    points[i] = distortion ? Wobble(point) : point;
  }
  Cool(remaining / m_lifetime);
  if (noseTip) noseTip->SetPosition(points.back());
}

Vec3 TracerController::Wobble(Vec3 point) const {
  const float distance = glm::distance(m_start, point);
  const float noise = Perlin(distance * distortionFrequency * 0.01f, m_noise);
  const float fade = std::min(1.0f, distance / std::max(distortionFadeAtStart, Epsilon));
  return point + glm::cross(m_direction, Vec3(1, 0, 0)) * (noise * distortionAmplitude * fade);
}

void TracerController::Cool(float remaining) {
  lineRenderer->width = m_width * widthOverLifetime.At(remaining);
  const Color heat{heatGradient.At(remaining), disolveGradient.At(remaining), time.At(remaining)};
  lineRenderer->colors = m_colors;
  for (auto& [at, color] : lineRenderer->colors.colors) {
    color.r *= heat.r;
    color.g *= heat.g;
    color.b *= heat.b;
  }
}

static const Registered<TracerController> registered;

}  // namespace game
