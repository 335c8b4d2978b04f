#pragma once
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// What the game's buttons and toggles have in common: they shrink under the finger, and several owners can lock them.
// Kind: the engine's Button or Toggle.
template <class Kind> class SpecialWidget : public Kind {
 public:
  bool LockOnBatch = true;  // true: UiLockController locks it with the whole interface
  bool DesaturateTextOnLock = false;
  bool EnableAnimation = true;
  Vec2 AnimationPivot{0.5f};  // the point that stays in place, 0..1 of the rectangle
  Ref<UiRect> ScaleTarget;    // what shrinks under the finger; null: the widget itself

  // The widget is enabled as long as no owner has locked it. Each owner has one lock.
  virtual void Lock(bool locked, const Tracked& owner);
  bool IsLocked() const { return !m_locks.empty(); }

  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;

  static void Fields(auto&& field) {
    using T = SpecialWidget;
    Kind::Fields(field);
    field(Names<&T::LockOnBatch, &T::DesaturateTextOnLock, &T::EnableAnimation, &T::AnimationPivot>);
    field(Names<&T::ScaleTarget>, Optional);
    field("_settingMinAnimationScale", &T::m_pressedShare);
    field("_settingNormalAnimationScale", &T::m_restShare);
    field("_settingMaxAnimationScale", &T::m_overshootShare);
  }

 private:
  Vec2 PositionFor(Vec3 scale) const;  // the position that keeps AnimationPivot in place at that scale
  Routine Press();
  Routine Release();
  Routine Scale(Vec3 from, Vec3 to);

  Vec3 m_pressedShare{0.95f}, m_restShare{1}, m_overshootShare{1.05f};
  std::optional<Vec3> m_rest;  // the scale while nobody presses; known from the first press on
  bool m_isGiving = false;     // true: the widget is pressed, or still on its way back to m_rest
  RoutineHandle m_animation;
  std::vector<std::uint32_t> m_locks;
};

}  // namespace game
