#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/meta/GameModeType.h"

// Whether the game has come to a place that can be played to: one with a name, or a screen by its type. None: there is
// no such place.
std::function<bool()> FindPoint(std::string_view name);
std::string PointNames();
enum class Place { Menus, Battle, BehindBattle };
Place PlaceOf(std::string_view point);
// The only mode in which it is shown. None: any will do.
std::optional<game::GameModeType> ModeOf(std::string_view point);
bool IsInLobby();
bool IsInBattle();
