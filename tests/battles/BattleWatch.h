#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Scene.h"
#include "game/bots/BotController.h"
#include "tests/battles/BattleRecord.h"

namespace game {

// For benchmarks: writes down a running battle of bots, frame by frame.
class BattleWatch {
 public:
  void Look();            // after each frame
  BattleRecord Finish();  // once the battle is over

 private:
  struct Fighter {
    Ref<BotController> bot;
    int health = 0;           // health and armor, as last seen
    double hurtSince = 0;     // when the first hit of this fight fell
    double lastHurt = -1000;  // when the last hit fell
    Vec3 place{0};
    double since = 0;  // when the bot came to `place`, or last fought
    double rested = 0;
    Vec3 last{0};       // place in the last frame
    Vec3 way{0};        // step in the last frame
    double turned = 0;  // when the bot last stepped back to where it came from
    double trembled = 0;
    int inWalls = 0;
    bool hasReached = false;
  };
  using Standing = std::map<std::string, float>;  // score by side, or by player in modes without sides

  void Meet(const Ref<BotController>& bot);
  void Follow(Fighter& fighter);
  void Judge(Fighter& fighter);
  void Hurt(Fighter& victim, const Ref<IGamePlayerController>& by, int damage);
  void Killed(Fighter& victim, const Ref<IGamePlayerController>& by);
  Standing Score() const;
  void Judge(const Standing& end);
  void JudgeBots();

  BattleRecord m_record;
  std::map<std::string, Fighter> m_fighters;  // by name
  std::map<std::string, BattleRecord::Gun> m_guns;
  std::vector<Standing> m_history;  // the score at each second
  std::uint64_t m_way = 0;
  double m_start = 0;
};

}  // namespace game
