#pragma once
#include "engine/core/Event.h"
#include "game/data/SerializableContainer.h"

namespace game {

// The values of outlines and strokes that the debug panel tunes. They are saved on this device.
struct SRDebuggerProxyData {
  float EdgeThicknessNearDebug = 0, EdgeThicknessFarDebug = 0;
  float StrokesNearDebug = 0, StrokesFarDebug = 0;
  Color OutlineColorEnemyDebug{0, 0, 0, 0}, OutlineColorFriendDebug{0, 0, 0, 0};
  Color StrokeColorEnemyDebug{0, 0, 0, 0}, StrokeColorFriendDebug{0, 0, 0, 0};
  float StrokeScaleDebug = 0, StrokeScrollSpeedDebug = 0;
  bool StrokeEnabledDebug = false;
  Event<> Changed;

  bool TryLoad();  // false: nothing was stored
  void Save();

  static void Fields(auto&& field) {
    using T = SRDebuggerProxyData;
    field(Names<&T::EdgeThicknessNearDebug, &T::EdgeThicknessFarDebug, &T::StrokesNearDebug, &T::StrokesFarDebug,
                &T::OutlineColorEnemyDebug, &T::OutlineColorFriendDebug, &T::StrokeColorEnemyDebug,
                &T::StrokeColorFriendDebug, &T::StrokeScaleDebug, &T::StrokeScrollSpeedDebug, &T::StrokeEnabledDebug>);
  }
};

// The edge around a character, near the camera and far from it, and the stripes on its body. The stripes fade in with
// the distance, from strokesNear to strokesFar.
struct OutlineLook {
  float edgeThicknessNear = 0, edgeThicknessFar = 0, edgeDepthOffset = 0;  // metres
  Color outlineNear{0, 0, 0, 0}, outlineFar{0, 0, 0, 0};
  bool strokeEnabled = false;
  Color strokeColor;
  float strokesNear = 0, strokesFar = 0;
  // x: stripes a metre; y: their speed; z: how much they keep to the body's edges; w: the share of the body that they
  // cover.
  Vec4 strokesParams{0};
};

struct OutlineStateData : SerializableContainer {
  bool m_UseSRDebugger = false;  // true: characters show the debug panel's values instead
  bool m_UpdateEveryFrame = false;
  Color m_FriendOutlineColorNear{0, 0, 1, 1}, m_FriendOutlineColorFar{0, 0, 1, 1};
  Color m_EnemyOutlineColorNear{1, 0, 0, 1}, m_EnemyOutlineColorFar{1, 0, 0, 1};
  float m_EdgeThicknessNear = 0, m_EdgeThicknessFar = 0, m_EdgeDepthOffset = 0.06f;

  bool m_StrokeEnabled = false;
  float m_StrokeScale = 0, m_StrokeScrollSpeed = 0, m_StrokeFrenel = 0;
  Color m_FriendStrokeColor{0, 0, 1, 1}, m_EnemyStrokeColor{1, 0, 0, 1};
  float m_StrokesNear = 10, m_StrokesFar = 20;

  float m_NoDamageStrokeScale = 0, m_NoDamageStrokeScrollSpeed = 0, m_NoDamageStrokeFrenel = 0;
  Color m_NoDamageColor{0, 1, 0, 1};
  float m_NoDamageStrokesNear = 0.01f, m_NoDamageStrokesFar = 0.01f;

  OutlineLook Default(bool isEnemy) const;
  OutlineLook NoDamage(bool isEnemy) const;

  // What the debug panel tunes: the saved values, else those of the OutlineStateData that was loaded last.
  static SRDebuggerProxyData& SRDebuggerProxy();
  void OnLoad() override;

  static void Fields(auto&& field) {
    using T = OutlineStateData;
    field(Names<&T::m_UseSRDebugger, &T::m_UpdateEveryFrame, &T::m_FriendOutlineColorNear, &T::m_FriendOutlineColorFar,
                &T::m_EnemyOutlineColorNear, &T::m_EnemyOutlineColorFar, &T::m_EdgeThicknessNear,
                &T::m_EdgeThicknessFar, &T::m_EdgeDepthOffset, &T::m_StrokeEnabled, &T::m_StrokeScale,
                &T::m_StrokeScrollSpeed, &T::m_StrokeFrenel, &T::m_FriendStrokeColor, &T::m_EnemyStrokeColor,
                &T::m_StrokesNear, &T::m_StrokesFar, &T::m_NoDamageStrokeScale, &T::m_NoDamageStrokeScrollSpeed,
                &T::m_NoDamageStrokeFrenel, &T::m_NoDamageColor, &T::m_NoDamageStrokesNear, &T::m_NoDamageStrokesFar>);
  }
};

}  // namespace game
