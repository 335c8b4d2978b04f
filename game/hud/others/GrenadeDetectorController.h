#pragma once
#include "engine/assets/Record.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Points to a grenade near the local player from the middle of the screen, as long as it isn't on the screen.
class GrenadeDetectorController final : public BaseGameObject {
 public:
  struct Distances {  // metres
    float show = 0, blink = 0;
  };
  void Init(const SceneObject& grenade, const Distances& distances);
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = GrenadeDetectorController;
    field(Names<&T::invisibleRoot, &T::invisibleIcon, &T::globalAngleOffset, &T::blinkRate, &T::radius>);
  }

 private:
  void Blink(bool isNear);
  void PointTo(Vec3 place);

  Ref<CanvasGroup> invisibleRoot;
  Ref<SceneObject> invisibleIcon;
  float globalAngleOffset = 90, blinkRate = 0.25f;  // degrees, seconds
  float radius = 200;                               // units from the middle
  Ref<const SceneObject> m_target;
  Distances m_distances;
  double m_nextBlinkEvent = 0;
};

}  // namespace game
