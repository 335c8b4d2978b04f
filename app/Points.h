#pragma once
#include <functional>
#include <string>
#include <string_view>

// Whether the game has come to a place that can be played to: one with a name, or a screen by its type. None: there is
// no such place.
std::function<bool()> FindPoint(std::string_view name);
std::string PointNames();
bool IsBehindLobby(std::string_view name);  // of a point: it takes a battle to get there
bool IsInLobby();
