#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace game {

// An area that turns a ring. Dragging changes NormalizedValue, which wraps from 1 to 0. After a flick the ring runs on,
// until a magnet brings it to rest.
class CustomHorizontalScroller : public Component,
                                 public PointerDown,
                                 public PointerUp,
                                 public PointerDrag,
                                 public PointerEndDrag {
 public:
  float NormalizedValue = 0;  // 0 to below 1
  Event<Vec2> Click;          // a tap, at these pixels
  Event<float> ScrollToNext;  // a short flick; 1: NormalizedValue grows, -1: it falls

  float Velocity() const { return m_velocity; }  // change of NormalizedValue in a second
  bool HighVelocity() const;                     // too fast for the magnet
  bool IsDragged() const { return m_isDragged; }
  void SetMagnetPosition(float value);
  // Also puts the magnet at this value, so that the ring rests there.
  void SetPosition(float value);

  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnLateFrame() override;
  void OnDisable() override { m_isDragged = false; }

  static void Fields(auto&& field) {
    using T = CustomHorizontalScroller;
    field(Names<&T::m_clickThreshold, &T::m_clickTime, &T::m_smallScrollTime, &T::m_sensitivity, &T::m_inertia,
                &T::m_highVelocityThreshold, &T::m_dragForce, &T::m_decelerationRate>);
  }

 private:
  float HeldFor() const;  // seconds
  void Follow(float time);
  void RunOn(float time);
  void Turn(float by);

  float m_clickThreshold = 400;  // the square of 20 pixels: a tap moves no farther
  float m_clickTime = 0.25f, m_smallScrollTime = 0.5f;
  float m_sensitivity = 4, m_dragForce = 4;
  float m_inertia = 0.25f;  // seconds until a third of the velocity is left
  float m_highVelocityThreshold = 0.5f, m_decelerationRate = 1;

  float m_velocity = 0, m_dragDelta = 0, m_magnetPosition = 0;
  double m_startClickTime = 0, m_movedAt = 0;
  Vec2 m_startClickPos{0};
  bool m_isDragged = false, m_useMagnet = false;
};

}  // namespace game
