#include "game/gui/widgets/UIObjectView.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"

namespace game {
namespace {

constexpr float MinFov = 10, MaxFov = 30;
constexpr float Lowest = -0.2f, Highest = 0.8f, Side = 0.2f;  // metres that the camera may be moved

float ReferenceScale() { return 1280 / static_cast<float>(Device::Current().screenWidth); }

}  // namespace

void UIObjectView::Init(Camera& camera, SceneObject& figure) {
  m_camera = camera;
  m_figure = figure;
  m_originalCameraPosition = camera.Object().Position();
  m_original = {.angle = ToEuler(figure.LocalRotation()).y, .fov = camera.fieldOfView};
  m_current = m_target = m_original;
}

void UIObjectView::OnDrag(PointerEvent& finger) {
  if (std::ranges::count(m_fingers, &finger) == 0) m_fingers.push_back(&finger);
}

void UIObjectView::OnPointerScroll(PointerEvent& pointer) {
  constexpr float DegreesANotch = 2;
  Zoom(-pointer.scroll.y * DegreesANotch, pointer.position);
}

void UIObjectView::OnFrame() {
  if (!m_camera || !m_figure) return;
  if (m_fingers.size() == 1) Turn(m_fingers[0]->delta * ReferenceScale() * m_sensetivity);
  if (m_fingers.size() == 2) {
    const PointerEvent &a = *m_fingers[0], &b = *m_fingers[1];
    const float before = glm::distance(a.position - a.delta, b.position - b.delta);
    const float parted = glm::distance(a.position, b.position) - before;
    Zoom(-parted * ReferenceScale() * 0.01f * m_zoomSensetivity, (a.position + b.position) * 0.5f);
  }
  const float share = std::min(Clock::RealFrameTime() * m_smoothSpeed, 1.0f);
  m_current.angle = Lerp(m_current.angle, m_target.angle, share);
  m_current.fov = Lerp(m_current.fov, m_target.fov, share);
  m_current.aside = glm::mix(m_current.aside, m_target.aside, share);
  Show(m_current);
}

void UIObjectView::Turn(Vec2 way) {
  constexpr float MetresAPixel = 0.005f;
  if (std::abs(way.x) > std::abs(way.y)) {
    m_target.angle -= way.x;
  } else {
    m_target.aside.y = std::clamp(m_target.aside.y - way.y * MetresAPixel, Lowest, Highest);
  }
}

void UIObjectView::Zoom(float degrees, Vec2 at) {
  constexpr float MetresADegree = 0.1f;
  const UiRect& picture = *RectOf(Object());
  const std::optional<Vec2> local = picture.ToLocal(at);
  if (!local) return;
  const float before = std::exchange(m_target.fov, std::clamp(m_target.fov + degrees, MinFov, MaxFov));
  // Zooming in also moves the camera towards `at`: the more, the farther `at` is from the figure's feet.
  constexpr Vec2 Feet{0.5f, 0};
  const Vec2 fromFeet = (*local - picture.Area().min) / picture.Area().size - Feet;
  m_target.aside -= fromFeet * (m_target.fov - before) * MetresADegree;
  m_target.aside = glm::clamp(m_target.aside, Vec2(-Side, Lowest), Vec2(Side, Highest));
  if (m_target.fov >= m_original.fov) m_target.aside.x = 0;  // from afar the figure stands in the middle again
}

// The wider the view, the less the camera is moved aside: one sees all of the figure anyway.
void UIObjectView::Show(const View& view) {
  const SceneObject& eye = m_camera->Object();
  const Vec2 aside = view.aside * (1 - InverseLerp(MinFov, MaxFov, view.fov));
  m_camera->Object().SetPosition(m_originalCameraPosition + eye.Right() * aside.x + eye.Up() * aside.y);
  m_camera->fieldOfView = view.fov;
  m_figure->SetLocalRotation(FromEuler({0, view.angle, 0}));
  constexpr float SoonCovered = 4;  // m_edge is opaque once the view is this many degrees narrower than at first
  if (m_edge) m_edge->SetAlpha((m_original.fov - view.fov) / SoonCovered);
}

void UIObjectView::OnDisable() {
  m_fingers.clear();
  if (m_camera && m_figure) Show(m_original);
}

static const Registered<UIObjectView> registered;

}  // namespace game
