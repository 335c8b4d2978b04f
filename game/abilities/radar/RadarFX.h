#pragma once
#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// A sphere that grows as far as an ability reaches. Its template is one metre wide.
class RadarFX final : public BaseGameObject {
 public:
  // Shows a copy from the pool. 0 seconds: as long as the template says.
  static void Show(const SceneObject& prefab, Vec3 center, float radius, const Color& color, float seconds = 0);

  void Play(float targetRadius);
  void Stop() { Object().SetActive(false); }
  bool IsPlaying() const { return Object().IsActive(); }

  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&RadarFX::scaleCurve, &RadarFX::effectTime>); }

 private:
  void Grow();

  Curve scaleCurve;      // size of the sphere over its time
  float effectTime = 1;  // seconds
  float currentTime = 0, radius = 0;
};

}  // namespace game
