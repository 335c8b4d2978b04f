#pragma once
#include <vector>

#include "engine/assets/Curve.h"
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Light;
}

namespace game {

// The suns of a scene, to be switched off while something is shown in a light of its own. FindController finds it.
class SceneDirectionalLightManager : public Component {
 public:
  void ActivateLights(bool);

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&SceneDirectionalLightManager::m_directionalLights>); }

 private:
  std::vector<Ref<Light>> m_directionalLights;
};

// Turns its object in the direction in which the object's root moves.
class ChildRotator : public BaseGameObject {
 public:
  void OnStart() override;
  void OnFrame() override;

 private:
  Quat m_startRotation{1, 0, 0, 0};
  Vec3 m_lastPosition{0};
};

// Beside a light: lets it flicker along a curve.
class LightBehaviorAuto : public Component {
 public:
  Curve LightCurve;       // brightness over one cycle, in which time goes from 0 to 1
  float GraphScaleX = 1;  // seconds that a cycle lasts
  float GraphScaleY = 1;  // what the curve's value is divided by

  void OnEnable() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = LightBehaviorAuto;
    field(Names<&T::LightCurve, &T::GraphScaleX, &T::GraphScaleY>);
  }

 private:
  double m_startTime = 0;
};

}  // namespace game
