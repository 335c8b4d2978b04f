#pragma once
#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "engine/render/Effects.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// The bright streak of a bullet: it flies from muzzle to hit, cools down on its way, and goes back to its pool.
class TracerController : public BaseGameObject {
 public:
  struct TracerInfo {
    Vec3 From{0}, To{0};
  };
  void Init(const TracerInfo& info);
  static void Show(Ref<SceneObject> prefab, const TracerInfo& info);  // null: shots of this weapon leave no streak

  void OnCreate() override;
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = TracerController;
    field(Names<&T::lineRenderer, &T::timeLiveTracer, &T::timeLiveVariationSpread, &T::initialSpeed,
                &T::speedVariationSpread, &T::lenght, &T::lenghtVariationSpread, &T::spreadAtStartLength,
                &T::heatGradient, &T::disolveGradient, &T::time, &T::widthOverLifetime>);
    field(Names<&T::noseTip>, Optional);
    field(Names<&T::distortion, &T::distortionFrequency, &T::distortionAmplitude, &T::distortionFadeAtStart,
                &T::lineSegments>);
  }

 private:
  Vec3 Wobble(Vec3 point) const;
  void Cool(float remaining);

  Ref<LineRenderer> lineRenderer;
  float timeLiveTracer = 0.5f, initialSpeed = 200, lenght = 20;  // seconds, metres a second, metres
  // The shares by which time, speed and length vary from streak to streak.
  float timeLiveVariationSpread = 0, speedVariationSpread = 0.1f, lenghtVariationSpread = 0.1f;
  float spreadAtStartLength = 0;  // metres that the streak begins away from the muzzle
  // Factors for the streak's red, green and blue (in this order, despite the names) and for its width. Each depends on
  // the share of the streak's life that is left.
  Curve heatGradient, disolveGradient, time;
  Curve widthOverLifetime;
  Ref<SceneObject> noseTip;  // an object that flies at the streak's head
  bool distortion = false;
  float distortionFrequency = 10, distortionAmplitude = 0.5f, distortionFadeAtStart = 1;
  int lineSegments = 8;

  Gradient m_colors;
  float m_width = 0, m_noise = 0;

  bool m_isStarted = false;
  double m_endTime = 0;
  float m_lifetime = 0, m_travelled = 0, m_distance = 0;
  Vec3 m_start{0}, m_direction{0};
};

}  // namespace game
