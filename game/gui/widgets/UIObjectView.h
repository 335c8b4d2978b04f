#pragma once
#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace engine {
class Camera;
}  // namespace engine

namespace game {

// The picture of a figure that has a camera of its own. One finger turns the figure or moves the camera up and down;
// two fingers zoom at the point between them, the wheel at the pointer. Once the picture is hidden, figure and camera
// stand as before.
class UIObjectView : public Component,
                     public PointerDrag,
                     public PointerEndDrag,
                     public PointerExit,
                     public PointerUp,
                     public PointerScroll {
 public:
  void Init(Camera& camera, SceneObject& figure);

  void OnDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent& finger) override { Lift(finger); }
  void OnPointerExit(PointerEvent& finger) override { Lift(finger); }
  void OnPointerUp(PointerEvent& finger) override { Lift(finger); }
  void OnPointerScroll(PointerEvent&) override;
  void OnFrame() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    using T = UIObjectView;
    field(Names<&T::m_sensetivity, &T::m_zoomSensetivity, &T::m_smoothSpeed>);
    field(Names<&T::m_edge>, Optional);
  }

 private:
  void Lift(const PointerEvent& finger) { std::erase(m_fingers, &finger); }
  struct View {
    float angle = 0;  // degrees, of the figure
    float fov = 0;    // degrees
    Vec2 aside{0};    // metres that the camera is moved right and up at the closest zoom; farther away less
  };
  void Turn(Vec2 way);
  void Zoom(float degrees, Vec2 at);
  void Show(const View&);

  float m_sensetivity = 1;  // for one finger
  float m_zoomSensetivity = 2;
  float m_smoothSpeed = 10;
  Ref<CanvasGroup> m_edge;  // covers the edge at which a near figure is cut off
  Ref<Camera> m_camera;
  Ref<SceneObject> m_figure;
  std::vector<const PointerEvent*> m_fingers;  // fingers that drag now

  View m_original, m_target, m_current;
  Vec3 m_originalCameraPosition{0};
};

}  // namespace game
