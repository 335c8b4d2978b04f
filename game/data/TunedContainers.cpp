#include "game/data/TunedContainers.h"

#include "engine/core/Engine.h"

namespace game {

SRDebuggerShootIndicatorProxy& ShootIndicatorContainer::Proxy() {
  static Global<SRDebuggerShootIndicatorProxy> proxy;
  return *proxy;
}

void ShootIndicatorContainer::OnLoad() {
  SRDebuggerShootIndicatorProxy& proxy = Proxy();
  proxy.Duration = duration;
  proxy.StartColor = startColor;
  proxy.EndColor = endColor;
  proxy.StartRadius = startRadius;
  proxy.EndRadius = endRadius;
  proxy.Changed += {this, &ShootIndicatorContainer::UpdateData};
}

void ShootIndicatorContainer::UpdateData() {
  const SRDebuggerShootIndicatorProxy& proxy = Proxy();
  duration = proxy.Duration;
  startColor = proxy.StartColor;
  endColor = proxy.EndColor;
  startRadius = proxy.StartRadius;
  endRadius = proxy.EndRadius;
}

SRDebuggerPlayerCollisionProxy& PlayerCollisionSettingsContainer::Proxy() {
  static Global<SRDebuggerPlayerCollisionProxy> proxy;
  return *proxy;
}

void PlayerCollisionSettingsContainer::OnLoad() {
  SRDebuggerPlayerCollisionProxy& proxy = Proxy();
  proxy.MinDistance = minDstance;
  proxy.MinCrowdSize = minCrowdSize;
  proxy.EnemyCollision = enemyCollision;
  proxy.FriendCollision = friendCollision;
  proxy.Changed += {this, &PlayerCollisionSettingsContainer::UpdateContainerData};
}

void PlayerCollisionSettingsContainer::UpdateContainerData() {
  const SRDebuggerPlayerCollisionProxy& proxy = Proxy();
  minDstance = proxy.MinDistance;
  minCrowdSize = proxy.MinCrowdSize;
  enemyCollision = proxy.EnemyCollision;
  friendCollision = proxy.FriendCollision;
}

}  // namespace game
