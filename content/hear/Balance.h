// Tells whether the sounds that matter in a battle can be heard beside the others.
#pragma once
#include <string_view>
#include <vector>

namespace hear {

struct Balance {
  std::string_view louder, softer;
  float difference = 0, wanted = 0;  // decibels
  bool Holds() const { return difference >= wanted; }
};

std::vector<Balance> MeasureBalance();  // in a running engine with the game's content

}  // namespace hear
