#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"

namespace game {

// What one battle of bots was like. Travels as JSON from the process that played it to the one that prints the table.
struct BattleRecord {
  struct Death {
    std::string place;  // a square of the map
    float seconds = 0;  // from the first hit to the last
    int above = 0;      // levels that the killer had more than the victim
    std::string side;   // the victim's
    static void Fields(auto&& field) {
      field(engine::Names<&Death::place, &Death::seconds, &Death::above, &Death::side>);
    }
  };
  struct Gun {
    std::string name;
    float damage = 0, seconds = 0;  // seconds: how long bots with this gun had an enemy
    static void Fields(auto&& field) { field(engine::Names<&Gun::name, &Gun::damage, &Gun::seconds>); }
    void operator+=(const Gun& other) {
      damage += other.damage;
      seconds += other.seconds;
    }
  };
  struct SlowFrame {
    int number = 0;
    float milliseconds = 0;
    static void Fields(auto&& field) { field(engine::Names<&SlowFrame::number, &SlowFrame::milliseconds>); }
  };
  std::string winner;   // a side, or a player's name in modes without sides; empty: a draw
  float ofBlue = 0.5f;  // the share of all points that blue has made
  float length = 0;     // seconds
  float ledSince = 0;   // the share of the battle after which the winner was always ahead
  // When the last fifth of the battle began, somebody who was behind could still catch up, by scoring as much as in
  // their best fifth.
  bool wasOpen = false;
  std::vector<Death> deaths;
  std::vector<Gun> guns;
  float rested = 0;                   // seconds: the longest time that a bot stood still, alive and without an enemy
  float trembled = 0;                 // seconds a minute that all bots together stepped to and fro
  int inWalls = 0;                    // frames that bots spent in a wall
  float reached = 0;                  // the share of bots that have been where the mode wants them
  float frame = 0;                    // milliseconds of processor time that a frame takes, all cores together
  std::vector<SlowFrame> slowFrames;  // longer than one millisecond, the slowest first
  float botsFrame = 0;                // the part of `frame` that six bots take; measured separately
  float bytesPerSecond = 0;           // sent to a client that joins the battle
  std::string way;                    // a digest of where all bots went: only equal battles have the same
  std::vector<std::string> faults;

  static void Fields(auto&& field) {
    using T = BattleRecord;
    field(engine::Names<&T::winner, &T::ofBlue, &T::length, &T::ledSince, &T::wasOpen, &T::deaths, &T::guns, &T::rested,
                        &T::trembled, &T::inWalls, &T::reached, &T::frame, &T::slowFrames, &T::botsFrame,
                        &T::bytesPerSecond, &T::way, &T::faults>);
  }
};

}  // namespace game
