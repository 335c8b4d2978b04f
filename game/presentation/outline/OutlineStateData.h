#pragma once
#include "engine/core/Event.h"
#include "game/data/SerializableContainer.h"

namespace game {

// What the debug panel tunes at outlines and strokes. The device remembers it.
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

// The edge around a character, near the camera and far from it, and the stripes on its body between two distances.
struct OutlineLook {
  float edgeThicknessNear = 0, edgeThicknessFar = 0, edgeDepthOffset = 0;  // metres
  Color outlineNear{0, 0, 0, 0}, outlineFar{0, 0, 0, 0};
  bool strokeEnabled = false;
  Color strokeColor;
  float strokesNear = 0, strokesFar = 0;
  Vec4 strokesParams{0};  // stripes a metre, speed, rim, share covered
};

struct OutlineStateData : SerializableContainer {
  bool m_UseSRDebugger = false;  // true: what the debug panel has replaces these values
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

  static SRDebuggerProxyData& SRDebuggerProxy();  // values of the debug panel, for the data that was loaded last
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
