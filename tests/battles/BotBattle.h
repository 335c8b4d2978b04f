#pragma once
#include <string>
#include <vector>

#include "tests/TestGame.h"
#include "tests/battles/BattleRecord.h"

namespace game {

// A battle of eight bots, four good and four bad ones, as fast as it goes. The local player takes no part. The
// number chooses the map, the bots' levels and all chances.
class BotBattle {
 public:
  BotBattle(GameModeType mode, int number);
  bool Start();  // false: no battle came about; the log says why
  BattleRecord Play();
  float CostOfSix();  // milliseconds that six bots add to a frame
  bool Film();        // instead of playing, films a minute of the battle, in sheets below "pictures"
  std::string Log() { return m_game.scene.Log(); }

 private:
  void StepAside();
  void AddBots();
  void RunFrame();

  const GameModeType m_mode;
  const int m_number;
  const TemporaryFolder m_folder;
  TestGame m_game;
  std::vector<float> m_frames;  // milliseconds of each frame since the first bot came
};

}  // namespace game
