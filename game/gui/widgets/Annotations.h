#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Camera;
class CanvasGroup;
}  // namespace engine

namespace game {

// A mark that follows something in the scene, or points to it from the edge of the screen.
class GenericAnnotation : public BaseGameObject {
 public:
  enum class NullTargetAction { None, DestroyIfTargetIsNull, DestroyIfTargetBecomesNull };
  enum class NullCameraAction { None, TryGetMainCamera, Destroy };

  virtual void SetCameraAndTarget(Ref<SceneObject> target, Ref<Camera> camera);  // also places the mark at once
  bool InScreen() const { return m_inScreen; }                                   // false: the mark stands at the edge

  void OnFrame() override { Place(); }
  static void Fields(auto&& field) {
    using T = GenericAnnotation;
    field(Names<&T::m_nullTargetAction, &T::m_nullCameraAction, &T::m_offset, &T::m_clampInScreen, &T::m_clampOffset,
                &T::m_clampTop>);
    field(Names<&T::m_group>, Optional);
  }

 protected:
  virtual void Place();  // called in each frame; an override calls the base

 private:
  static float AlphaAt(Vec2 at, Vec2 screen);
  Vec2 ClampToEdge(Vec3 screenPoint, Vec2 screen) const;
  Rect Inside(Vec2 screen) const;  // where the mark may stand

  NullTargetAction m_nullTargetAction = NullTargetAction::None;
  NullCameraAction m_nullCameraAction = NullCameraAction::None;
  Vec3 m_offset{0};  // metres, from the target
  Ref<CanvasGroup> m_group;
  bool m_clampInScreen = false;
  float m_clampOffset = 35;  // pixels from the edge
  float m_clampTop = 0;      // share of the screen's height that stays free at the top, where the score stands
  Ref<SceneObject> m_target;
  Ref<Camera> m_camera;
  bool m_targetWasAssigned = false, m_inScreen = false;
};

}  // namespace game
