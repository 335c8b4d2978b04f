#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/meta/GameModeType.h"

// The returned function tells whether the game has come to the point `name`: one of PointNames, or a screen's type.
// None: there is no such point.
std::function<bool()> FindPoint(std::string_view name);
std::string PointNames();
enum class Place { Menus, Battle, BehindBattle };
Place PlaceOf(std::string_view point);
// The only mode that shows this screen. None: any mode does.
std::optional<game::GameModeType> ModeOf(std::string_view point);
bool IsInLobby();
bool IsInBattle();
