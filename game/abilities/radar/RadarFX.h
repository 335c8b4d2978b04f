#pragma once
#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// A sphere that grows to the reach of what has just worked here. Its template is one metre wide.
class RadarFX final : public BaseGameObject {
 public:
  // A copy from the pool. seconds: 0: as long as its template says.
  static void Show(const SceneObject& prefab, Vec3 center, float radius, const Color& color, float seconds = 0);

  void Play(float targetRadius);
  void Stop() { Object().SetActive(false); }
  bool IsPlaying() const { return Object().IsActive(); }

  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&RadarFX::scaleCurve, &RadarFX::effectTime>); }

 private:
  void Grow();

  Curve scaleCurve;      // over its time
  float effectTime = 1;  // seconds
  float currentTime = 0, radius = 0;
};

}  // namespace game
