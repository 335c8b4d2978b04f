#pragma once
#include "game/player/ISceneController.h"

namespace game {

struct ILobbySceneController : ISceneController {};

}  // namespace game
