#pragma once
#include <deque>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class LineRenderer;
}

namespace game {

// Smoke that curls out of a barrel after a shot. It comes from a pool, and returns there by itself.
class BarrelSmokeNew_FX final : public BaseGameObject {
 public:
  void Simulate();        // starts anew
  void StopSimulation();  // smoke in the air vanishes by itself
  bool Active() const { return m_isEmitting; }

  void OnEnable() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = BarrelSmokeNew_FX;
    field(Names<&T::targetLineRenderer, &T::pointLifetime, &T::speed, &T::distortionWeight, &T::distortionScale,
                &T::inheritVelocityWeight, &T::velocitySmooth, &T::pointSpawnDistance, &T::pointSpawnInterval,
                &T::snapFirstSegmentToStart, &T::simulationDelay, &T::simulationTime, &T::autoMoveToPool>);
  }

  Ref<LineRenderer> targetLineRenderer;
  float pointLifetime = 5;  // seconds
  float speed = 1;          // metres a second, upwards
  float distortionWeight = 2, distortionScale = 3, inheritVelocityWeight = 0, velocitySmooth = 0;
  float pointSpawnDistance = 0.1f;   // metres
  float pointSpawnInterval = 0.01f;  // seconds
  bool snapFirstSegmentToStart = false;
  float simulationDelay = 0.5f, simulationTime = 2;  // seconds
  bool autoMoveToPool = false;

 private:
  struct Point {
    Vec3 start, distortion, velocity;
    float age = 0;
  };
  Routine Run();
  void AddPoint(float moved);
  Vec3 PlaceOf(const Point& point) const;

  std::deque<Point> m_points;  // the newest first
  RoutineHandle m_run;
  bool m_isEmitting = false;
  Vec3 m_velocity{0};  // metres a frame
  Vec3 m_lastPosition{0};
  double m_nextPoint = 0;
};

}  // namespace game
