#pragma once
#include <string>

#include "game/data/SerializableContainer.h"

namespace game {

// The circle that grows around the crosshair with a shot.
struct ShootIndicatorContainer : Asset {
  float duration = 0.5f;  // seconds
  Color startColor, endColor;
  float startRadius = 1, endRadius = 1;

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

  static void Fields(auto&& field) {
    using T = PlayerCollisionSettingsContainer;
    field(Names<&T::minDstance, &T::minCrowdSize, &T::enemyLayerName, &T::enemyCollision, &T::friendLayerName,
                &T::friendCollision>);
  }
};

}  // namespace game
