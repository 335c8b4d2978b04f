#pragma once
#include "game/data/SerializableContainer.h"
#include "game/meta/GameModeType.h"

namespace game {

// Rules of a game mode, one class for each. Seconds.
struct ModeData : SerializableContainer {
  bool useServerSettings = false;  // what the server sends with a match wins
  int matchDuration = 0, maxScore = 0, blueRespawnTime = 0, redRespawnTime = 0;
  int roomClosingTime = 30;  // before the end nobody may enter any more
  int minPlayersCount = 6;   // to begin with

  virtual GameModeType ModeBattle() const = 0;

  static void Fields(auto&& field) {
    using T = ModeData;
    field(Names<&T::useServerSettings, &T::matchDuration, &T::maxScore, &T::blueRespawnTime, &T::redRespawnTime,
                &T::roomClosingTime, &T::minPlayersCount>);
  }
};

struct DeathMatchModeData : ModeData {
  GameModeType ModeBattle() const override { return GameModeType::Deathmatch; }
};
struct TeamDeathMatchModeData : ModeData {
  GameModeType ModeBattle() const override { return GameModeType::TeamDeathmatch; }
};
struct TeamDeathMatchTakePointModeData : TeamDeathMatchModeData {
  GameModeType ModeBattle() const override { return GameModeType::TeamDeathmatchTakePoint; }
};
struct TestMatchModeData : ModeData {
  GameModeType ModeBattle() const override { return GameModeType::Test; }
};

struct CACMatchModeData : ModeData {
  int timer = 30;

  GameModeType ModeBattle() const override { return GameModeType::TeamCAC; }

  static void Fields(auto&& field) {
    ModeData::Fields(field);
    field(Names<&CACMatchModeData::timer>);
  }
};

struct WagonCaptureModeData : ModeData {
  int overtimeBlueRespawn = 1, overtimeRedRespawn = 1;
  float overtimeTimer = 60, maxOverTime = 5, minOverTime = 1;

  GameModeType ModeBattle() const override { return GameModeType::TeamWagonCapture; }

  static void Fields(auto&& field) {
    using T = WagonCaptureModeData;
    ModeData::Fields(field);
    field(Names<&T::overtimeBlueRespawn, &T::overtimeRedRespawn, &T::overtimeTimer, &T::maxOverTime, &T::minOverTime>);
  }
};

}  // namespace game
