#include <cmath>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/thrown/GrenadeController.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/GameObjectExtensions.h"

namespace game {
namespace {

bool IsOnScreen(const Camera& camera, Vec3 place) {
  const Vec3 at = camera.ToViewport(place);
  return at.z > 0 && at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1;
}

// An arrow around the middle of the screen that points to a near grenade, as long as that isn't on the screen.
class GrenadeDetectorController final : public BaseGameObject {
 public:
  struct Distances {  // metres
    float show = 0, blink = 0;
  };
  void Init(const SceneObject& grenade, const Distances& distances) {
    m_target = grenade;
    m_distances = distances;
    invisibleRoot->SetAlpha(0);
  }
  void OnFrame() override {
    const Ref<Camera> camera = Camera::Main();
    if (!m_target || !camera) return Object().Destroy();
    constexpr Vec3 above(0, 1, 0);
    const float distance = glm::distance(camera->Object().Position(), m_target->Position());
    const bool isShown = distance <= m_distances.show && !IsOnScreen(*camera, m_target->Position() + above);
    invisibleRoot->SetAlpha(isShown ? 1 : 0);
    if (!isShown) return;
    Blink(distance <= m_distances.blink);
    PointTo(camera->Object().ToLocal(m_target->Position()));
  }

  static void Fields(auto&& field) {
    using T = GrenadeDetectorController;
    field(Names<&T::invisibleRoot, &T::invisibleIcon, &T::globalAngleOffset, &T::blinkRate, &T::radius>);
  }

 private:
  void Blink(bool isNear) {
    if (!isNear) return invisibleIcon->SetActive(true);
    if (Clock::Now() < m_nextBlinkEvent) return;
    m_nextBlinkEvent = Clock::Now() + blinkRate;
    invisibleIcon->SetActive(!invisibleIcon->IsSetActive());
  }
  void PointTo(Vec3 place) {
    const float angle = glm::degrees(std::atan2(place.x, place.z)), turn = glm::radians(globalAngleOffset - angle);
    RectOf(Object())->SetAnchoredPosition(radius * Vec2(std::cos(turn), std::sin(turn)));
    Object().SetLocalRotation(FromEuler({0, 0, -angle}));
    invisibleIcon->SetRotation(Quat(1, 0, 0, 0));  // stays upright while the arrow turns
  }

  Ref<CanvasGroup> invisibleRoot;
  Ref<SceneObject> invisibleIcon;
  float globalAngleOffset = 90;  // degrees
  float blinkRate = 0.25f;       // seconds between showing and hiding the icon
  float radius = 200;            // canvas units from the middle of the screen
  Ref<const SceneObject> m_target;
  Distances m_distances;
  double m_nextBlinkEvent = 0;
};
const Registered<GrenadeDetectorController> detector;

// Makes a GrenadeDetectorController for each grenade.
class GrenadeDetectorCreator final : public BaseGameObject {
 public:
  void OnCreate() override { GrenadeController::GrenadeCreated() += {this, &GrenadeDetectorCreator::Create}; }
  static void Fields(auto&& field) {
    using T = GrenadeDetectorCreator;
    field(Names<&T::detectorPrefab, &T::showDistance, &T::blinkDistance>);
  }

 private:
  void Create(const GrenadeController& grenade) {
    GameObjectExtensions::InstantiateInParent<GrenadeDetectorController>(*detectorPrefab, Object())
        ->Init(grenade.Object(), {showDistance, blinkDistance});
  }

  Ref<SceneObject> detectorPrefab;
  float showDistance = 0, blinkDistance = 0;  // metres
};

const Registered<GrenadeDetectorCreator> creator;

}  // namespace
}  // namespace game
