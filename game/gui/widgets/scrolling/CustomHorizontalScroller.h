#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/Game.h"

namespace game {

// An area that turns a ring: dragging moves a value that begins anew at 1, a flick lets it run on, a magnet brings it to rest.
class CustomHorizontalScroller : public Component,
                                 public PointerDown,
                                 public PointerUp,
                                 public PointerDrag,
                                 public PointerEndDrag {
 public:
  float NormalizedValue = 0;  // 0 to below 1
  Event<Vec2> Click;          // a tap, at these pixels
  Event<float> ScrollToNext;  // a short flick: 1 or -1

  float Velocity() const { return m_velocity; }  // change of NormalizedValue in a second
  bool HighVelocity() const;                     // too fast for the magnet
  bool IsDragged() const { return m_isDragged; }
  void SetMagnetPosition(float value);
  // Also puts the magnet there, so that the ring comes to rest at this value.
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

  float m_clickThreshold = 400;  // square pixels
  float m_clickTime = 0.25f, m_smallScrollTime = 0.5f;
  float m_sensitivity = 4, m_dragForce = 4;
  float m_inertia = 0.25f;  // seconds until little of the velocity is left
  float m_highVelocityThreshold = 0.5f, m_decelerationRate = 1;

  float m_velocity = 0, m_dragDelta = 0, m_magnetPosition = 0;
  double m_startClickTime = 0, m_movedAt = 0;
  Vec2 m_startClickPos{0};
  bool m_isDragged = false, m_useMagnet = false;
};

}  // namespace game
