#include "engine/render/Camera.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

// Keeps an object of the scene at the same place on the screen, however wide that is.
class ObjectToScreen final : public Component {
 public:
  enum class Anchor { Center, TopLeft, TopRight, BottomLeft, BottomRight, Top, Bottom, Left, Right, Custom };

  void OnStart() override {
    if (const Ref<Camera> camera = Camera::Main()) Object().SetPosition(Position(*camera));
  }
  void OnLateFrame() override {  // by now the camera has moved
    const Ref<Camera> camera = m_startOnly ? nullptr : Camera::Main();
    if (!camera) return;
    Object().SetPosition(Position(*camera));
    if (m_cameraFacing) Object().SetRotation(camera->Object().Rotation());
  }

  static void Fields(auto&& field) {
    using T = ObjectToScreen;
    field(Names<&T::m_anchor, &T::m_zFar, &T::m_offset, &T::m_startOnly, &T::m_horizontal, &T::m_vertical,
                &T::m_cameraFacing>);
  }

 private:
  // 0 to 1, from the screen's lower left corner.
  Vec2 ScreenPositionByAncor() const {
    switch (m_anchor) {
      case Anchor::Center: break;
      case Anchor::TopLeft: return {0, 1};
      case Anchor::TopRight: return {1, 1};
      case Anchor::BottomLeft: return {0, 0};
      case Anchor::BottomRight: return {1, 0};
      case Anchor::Top: return {0.5f, 1};
      case Anchor::Bottom: return {0.5f, 0};
      case Anchor::Left: return {0, 0.5f};
      case Anchor::Right: return {1, 0.5f};
      case Anchor::Custom: return {m_horizontal, m_vertical};
    }
    return Vec2(0.5f);
  }
  Vec3 Position(const Camera& camera) const {
    const Ray ray = camera.ViewportRay(ScreenPositionByAncor());
    const SceneObject& eye = camera.Object();
    const float ahead = m_zFar - glm::dot(ray.origin - eye.Position(), eye.Forward());
    return ray.origin + ray.direction * (ahead / glm::dot(ray.direction, eye.Forward())) + eye.Rotation() * m_offset;
  }

  Anchor m_anchor = Anchor::Center;
  float m_zFar = 0;  // metres in front of the camera
  Vec3 m_offset{0};  // metres from the anchor's place, along the camera's axes
  bool m_startOnly = true, m_cameraFacing = true;
  float m_horizontal = 0.5f, m_vertical = 0.5f;  // for Anchor::Custom
};
const Registered<ObjectToScreen> registered;

}  // namespace
}  // namespace game
