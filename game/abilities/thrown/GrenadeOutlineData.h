#pragma once
#include "engine/assets/Curve.h"
#include "game/data/SerializableContainer.h"

namespace game {

// How a grenade pulses.
struct GrenadeOutlineData : SerializableContainer {
  Curve m_ColorAnimation;      // over one pulse
  float m_AnimationSpeed = 0;  // pulses a second
  float m_StrokeScale = 0, m_StrokeScrollSpeed = 0, m_StrokeFrenel = 0;
  Color m_StrokeColor{1, 0, 0, 1};
  float m_StrokesNear = 10, m_StrokesFar = 20;

  static void Fields(auto&& field) {
    using T = GrenadeOutlineData;
    field(Names<&T::m_ColorAnimation, &T::m_AnimationSpeed, &T::m_StrokeScale, &T::m_StrokeScrollSpeed,
                &T::m_StrokeFrenel, &T::m_StrokeColor, &T::m_StrokesNear, &T::m_StrokesFar>);
  }
};

}  // namespace game
