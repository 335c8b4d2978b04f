#include "game/presentation/BarrelSmokeNew_FX.h"

#include <algorithm>
#include <glm/gtc/noise.hpp>

#include "engine/core/Engine.h"
#include "engine/render/Effects.h"
#include "game/foundation/pools/ObjectPool.h"

namespace game {

void BarrelSmokeNew_FX::OnEnable() {
  m_points.clear();
  targetLineRenderer->points.clear();
  m_isEmitting = false;
  m_velocity = Vec3(0);
  m_lastPosition = Object().Position();
  m_nextPoint = 0;
}

void BarrelSmokeNew_FX::Simulate() {
  StopSimulation();
  OnEnable();
  m_run = StartRoutine(Run());
}

void BarrelSmokeNew_FX::StopSimulation() {
  m_run.Stop();
  m_isEmitting = false;
}

Routine BarrelSmokeNew_FX::Run() {
  co_await seconds(simulationDelay);
  m_isEmitting = true;
  co_await seconds(simulationTime);
  m_isEmitting = false;
}

void BarrelSmokeNew_FX::OnFrame() {
  const float dt = Clock::SmoothFrameTime();
  const Vec3 moved = Object().Position() - m_lastPosition;
  m_velocity = Lerp(m_velocity, moved, dt * velocitySmooth);
  m_lastPosition = Object().Position();
  if (m_points.empty() && !m_run.IsRunning() && autoMoveToPool) return ObjectPool::Recycle(Object());

  for (Point& point : m_points) point.age += dt;
  while (!m_points.empty() && m_points.back().age >= pointLifetime) m_points.pop_back();
  if (m_isEmitting) AddPoint(glm::length(moved));

  std::vector<Vec3>& line = targetLineRenderer->points;
  line.clear();
  for (const Point& point : m_points) line.push_back(PlaceOf(point));
  if (m_isEmitting && snapFirstSegmentToStart && !line.empty()) line.front() = Object().Position();
}

void BarrelSmokeNew_FX::AddPoint(float moved) {
  if (Clock::Now() < m_nextPoint && moved <= pointSpawnDistance) return;
  m_nextPoint = Clock::Now() + pointSpawnInterval;
  const float at = static_cast<float>(Clock::Now()) * distortionScale;
  m_points.push_front({.start = Object().Position(),
                       .distortion = {glm::perlin(Vec2(at, 0)), 0, glm::perlin(Vec2(0, at))},
                       .velocity = m_velocity});
}

Vec3 BarrelSmokeNew_FX::PlaceOf(const Point& point) const {
  return point.start + Vec3(0, point.age * speed, 0) +
         point.distortion * (point.age / pointLifetime * distortionWeight) +
         point.velocity * (point.age * inheritVelocityWeight);
}

static const Registered<BarrelSmokeNew_FX> registered;

}  // namespace game
