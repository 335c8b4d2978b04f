#include "game/gui/widgets/Annotations.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace game {

void GenericAnnotation::SetCameraAndTarget(Ref<SceneObject> target, Ref<Camera> camera) {
  m_target = target;
  m_camera = camera;
  Place();
}

void GenericAnnotation::Place() {
  if (!m_target) {
    const bool isGone = m_nullTargetAction == NullTargetAction::DestroyIfTargetBecomesNull && m_targetWasAssigned;
    if (isGone || m_nullTargetAction == NullTargetAction::DestroyIfTargetIsNull) Object().Destroy();
    return;
  }
  m_targetWasAssigned = true;
  const Ref<Camera> camera =
      m_camera || m_nullCameraAction != NullCameraAction::TryGetMainCamera ? m_camera : Camera::Main();
  if (!camera) {
    if (m_nullCameraAction == NullCameraAction::Destroy) Object().Destroy();
    return;
  }
  const Vec2 screen = camera->Size();
  const Vec3 projected = camera->ToScreen(m_target->Position() + m_offset);
  const Vec2 at = m_clampInScreen ? ClampToEdge(projected, screen) : Vec2(projected);
  const Rect inside = Inside(screen);
  m_inScreen = glm::all(glm::greaterThan(at, inside.min)) && glm::all(glm::lessThan(at, inside.min + inside.size));
  Object().SetPosition({at, 0});
  if (m_group) m_group->SetAlpha(m_clampInScreen ? AlphaAt(at, screen) : projected.z > 0 ? 1 : 0);
}

// Marks that always stay on the screen become faint near its middle, where one aims.
float GenericAnnotation::AlphaAt(Vec2 at, Vec2 screen) {
  constexpr float Faint = 0.3f, From = 0.08f, To = 0.16f;  // From, To: parts of the screen's height
  const float aside = glm::distance(at, screen / 2.0f) / screen.y;
  return Lerp(Faint, 1, (aside - From) / (To - From));
}

// Moves a point that isn't on the screen to the screen's edge. Points behind the camera are projected to the opposite
// side, which is undone here.
Vec2 GenericAnnotation::ClampToEdge(Vec3 screenPoint, Vec2 screen) const {
  const float farthest = 0.65f * screen.x;
  const Vec2 middle = screen / 2.0f;
  Vec2 way = Vec2(screenPoint) - middle;
  const float length = glm::length(way);
  if (length > 0 && (screenPoint.z < 0 || length > farthest)) way *= farthest / length;
  if (screenPoint.z < 0) way = -way;
  const Rect inside = Inside(screen);
  return glm::clamp(middle + way, inside.min, inside.min + inside.size);
}

Rect GenericAnnotation::Inside(Vec2 screen) const {
  const float top = std::max(m_clampOffset, m_clampTop * screen.y);
  return {Vec2(m_clampOffset), screen - Vec2(2 * m_clampOffset, m_clampOffset + top)};
}

static const Registered<GenericAnnotation> registered;

}  // namespace game
