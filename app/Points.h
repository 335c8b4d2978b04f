#pragma once
#include <span>
#include <string_view>

// A place in the game that can be played to.
struct Point {
  std::string_view name;
  bool (*isReached)();
};
std::span<const Point> Points();
const Point* FindPoint(std::string_view name);  // null: there is none
