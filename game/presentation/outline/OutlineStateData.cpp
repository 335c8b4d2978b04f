#include "game/presentation/outline/OutlineStateData.h"

#include "engine/core/Engine.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"

namespace game {
namespace {

constexpr std::string_view PlayerPrefsKey = "SRDebuggerProxyData";

}  // namespace

bool SRDebuggerProxyData::TryLoad() {
  return PlayerPrefsWrapper::HasKey(PlayerPrefsKey) &&
         ReadJson(PlayerPrefsWrapper::GetString(PlayerPrefsKey, ""), *this);
}

void SRDebuggerProxyData::Save() {
  PlayerPrefsWrapper::SetString(PlayerPrefsKey, WriteJson(*this));
  Changed.Raise();
}

SRDebuggerProxyData& OutlineStateData::SRDebuggerProxy() {
  static Global<SRDebuggerProxyData> proxy;
  return *proxy;
}

void OutlineStateData::OnLoad() {
  SRDebuggerProxyData& proxy = SRDebuggerProxy();
  proxy.EdgeThicknessNearDebug = m_EdgeThicknessNear;
  proxy.EdgeThicknessFarDebug = m_EdgeThicknessFar;
  proxy.StrokesNearDebug = m_StrokesNear;
  proxy.StrokesFarDebug = m_StrokesFar;
  proxy.OutlineColorEnemyDebug = m_EnemyOutlineColorNear;
  proxy.OutlineColorFriendDebug = m_FriendOutlineColorNear;
  proxy.StrokeColorEnemyDebug = m_EnemyStrokeColor;
  proxy.StrokeColorFriendDebug = m_FriendStrokeColor;
  proxy.StrokeScaleDebug = m_StrokeScale;
  proxy.StrokeScrollSpeedDebug = m_StrokeScrollSpeed;
  proxy.StrokeEnabledDebug = m_StrokeEnabled;
  if (proxy.TryLoad()) m_UseSRDebugger = true;
}

OutlineLook OutlineStateData::Default(bool isEnemy) const {
  constexpr float Covered = 0.375f;
  OutlineLook look{.edgeThicknessNear = m_EdgeThicknessNear,
                   .edgeThicknessFar = m_EdgeThicknessFar,
                   .edgeDepthOffset = m_EdgeDepthOffset,
                   .outlineNear = isEnemy ? m_EnemyOutlineColorNear : m_FriendOutlineColorNear,
                   .outlineFar = isEnemy ? m_EnemyOutlineColorFar : m_FriendOutlineColorFar,
                   .strokeEnabled = m_StrokeEnabled,
                   .strokeColor = isEnemy ? m_EnemyStrokeColor : m_FriendStrokeColor,
                   .strokesNear = m_StrokesNear,
                   .strokesFar = m_StrokesFar,
                   .strokesParams = {m_StrokeScale, m_StrokeScrollSpeed, m_StrokeFrenel, Covered}};
  if (!m_UseSRDebugger) return look;
  const SRDebuggerProxyData& tuned = SRDebuggerProxy();
  look.edgeThicknessNear = tuned.EdgeThicknessNearDebug;
  look.edgeThicknessFar = tuned.EdgeThicknessFarDebug;
  look.outlineNear = look.outlineFar = isEnemy ? tuned.OutlineColorEnemyDebug : tuned.OutlineColorFriendDebug;
  look.strokeEnabled = tuned.StrokeEnabledDebug;
  look.strokeColor = isEnemy ? tuned.StrokeColorEnemyDebug : tuned.StrokeColorFriendDebug;
  look.strokesNear = tuned.StrokesNearDebug;
  look.strokesFar = tuned.StrokesFarDebug;
  look.strokesParams = {tuned.StrokeScaleDebug, tuned.StrokeScrollSpeedDebug, m_StrokeFrenel, Covered};
  return look;
}

OutlineLook OutlineStateData::NoDamage(bool isEnemy) const {
  OutlineLook look = Default(isEnemy);
  look.strokeEnabled = true;
  look.strokeColor = m_NoDamageColor;
  look.strokesNear = m_NoDamageStrokesNear;
  look.strokesFar = m_NoDamageStrokesFar;
  look.strokesParams = {m_NoDamageStrokeScale, m_NoDamageStrokeScrollSpeed, m_NoDamageStrokeFrenel, 0.625f};
  return look;
}

static const Registered<OutlineStateData> registered;

}  // namespace game
