#pragma once
#include "engine/assets/Curve.h"
#include "game/data/SerializableContainer.h"

namespace engine {
class Material;
}

namespace game {

// Stripes on a body. They fade in between the near and the far distance from the camera.
struct StrokesData {
  Color _StrokesColor;
  float _strokesNearPlane = 0, _strokesFarPlane = 0, _strokesScale = 0, _strokesScrollSpeed = 0, _strokesFresnel = 0;
};

// How a dead player's body disappears: stripes flare up, then it dissolves. Who comes back appears the other way round.
struct PlayerPortalContainer : SerializableContainer {
  struct PlayerPortalTeam {
    StrokesData _default, _start, _end;
  };
  PlayerPortalTeam _blueTeam, _redTeam;  // blue: for friends; red: for enemies
  float _delay = 0;                      // seconds until the effect begins
  float _time = 0;                       // seconds that the stripes last
  Curve _curve;
  Ref<Material> _dissolveMaterial;
  Curve _dissolveCurve{{0, 0}, {1, 1}};  // 0: all of the body is there, 1: only grains of it
  float _dissolveTime = 0.5f;

  static void Fields(auto&& field) {
    using T = PlayerPortalContainer;
    field(Names<&T::_blueTeam, &T::_redTeam, &T::_delay, &T::_time, &T::_curve, &T::_dissolveMaterial,
                &T::_dissolveCurve, &T::_dissolveTime>);
  }
};

// The portal on the ground. Rates are particles a second, all else is in seconds.
struct PortalContainer : SerializableContainer {
  float _openingDelay = 0, _closingDelay = 0, _startRate = 0, _endRate = 0, _time = 0;
  static void Fields(auto&& field) {
    using T = PortalContainer;
    field(Names<&T::_openingDelay, &T::_closingDelay, &T::_startRate, &T::_endRate, &T::_time>);
  }
};

}  // namespace game
