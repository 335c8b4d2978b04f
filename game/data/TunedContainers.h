#pragma once
#include <string>

#include "game/data/SerializableContainer.h"

namespace game {

// Assets that the debug panel can tune. It writes into their proxy and saves; each loaded asset follows.

struct SRDebuggerShootIndicatorProxy {
  float Duration = 0;
  Color StartColor, EndColor;
  float StartRadius = 0, EndRadius = 0;
  Event<> Changed;
  void Save() { Changed.Raise(); }
};

struct SRDebuggerPlayerCollisionProxy {
  float MinDistance = 0;
  int MinCrowdSize = 0;
  bool EnemyCollision = false, FriendCollision = false;
  Event<> Changed;
  void Save() { Changed.Raise(); }
};

// The circle that grows around the crosshair with a shot.
struct ShootIndicatorContainer : Asset {
  float duration = 0.5f;  // seconds
  Color startColor, endColor;
  float startRadius = 1, endRadius = 1;

  static SRDebuggerShootIndicatorProxy& Proxy();
  void OnLoad() override;
  void UpdateData();

  static void Fields(auto&& field) {
    using T = ShootIndicatorContainer;
    field(Names<&T::duration, &T::startColor, &T::endColor, &T::startRadius, &T::endRadius>);
  }
};

// How players keep apart.
struct PlayerCollisionSettingsContainer : Asset {
  float minDstance = 1;  // metres
  int minCrowdSize = 3;
  std::string enemyLayerName = "Enemy", friendLayerName = "Friend";
  bool enemyCollision = true, friendCollision = false;

  static SRDebuggerPlayerCollisionProxy& Proxy();
  void OnLoad() override;
  void UpdateContainerData();

  static void Fields(auto&& field) {
    using T = PlayerCollisionSettingsContainer;
    field(Names<&T::minDstance, &T::minCrowdSize, &T::enemyLayerName, &T::enemyCollision, &T::friendLayerName,
                &T::friendCollision>);
  }
};

}  // namespace game
