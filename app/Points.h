#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/meta/GameModeType.h"

// Gives a question: has the game come to that place? Its name is one of PointNames, or the type of a screen. None:
// there is no such place.
std::function<bool()> FindPoint(std::string_view name);
std::string PointNames();
enum class Place { Menus, Battle, BehindBattle };
Place PlaceOf(std::string_view point);
// The only mode that shows this screen. None: any mode does.
std::optional<game::GameModeType> ModeOf(std::string_view point);
bool IsInLobby();
bool IsInBattle();
