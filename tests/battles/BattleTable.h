#pragma once
#include <string_view>
#include <vector>

#include "tests/battles/BattleRecord.h"

namespace game {

// Prints what battles were like, beside the ranges that are wanted, with an arrow at each value outside.
class BattleTable {
 public:
  void Print(std::string_view mode, const std::vector<BattleRecord>& battles);
  void PrintCost(double botsFrame, const BattleRecord& battle, const BattleRecord& again);  // of the mode printed last
  void PrintGuns(const std::vector<BattleRecord>& battles);                                 // of all modes
  int Missed() const { return m_missed; }

 private:
  void Row(std::string_view what, double value, const char* unit, double least, double most);
  void Tell(std::string_view what, double value, const char* unit) const;  // a value for which no range is wanted
  void PrintResult(std::string_view mode, const std::vector<BattleRecord>& battles);
  void PrintDeaths(const std::vector<BattleRecord>& battles);
  void PrintConduct(const std::vector<BattleRecord>& battles);

  int m_missed = 0;
};

}  // namespace game
